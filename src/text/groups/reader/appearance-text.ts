import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderAppearanceText extends texts('reader.appearance', {
  background: plain,
  backgroundOption: format('order'),
  brightness: plain,
  brightnessUnavailable: plain,
  colorTheme: plain,
  colorThemePlain: plain,
  colorThemePaper: plain,
  colorThemeSage: plain,
  colorThemeNight: plain,
}) {}

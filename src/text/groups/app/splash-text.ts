import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelSplashPageText extends texts('pages.splash', {
  title: plain,
  description: plain,
}) {}

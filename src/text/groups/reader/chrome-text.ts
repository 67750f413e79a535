import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The buttons of the reader's bottom bar. */
export class VarnelReaderChromeText extends texts('reader.chrome', {
  annotation: plain,
  appearance: plain,
  directory: plain,
  settings: plain,
}) {}

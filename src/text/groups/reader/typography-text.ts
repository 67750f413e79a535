import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Tables, links, pictures and media inside a chapter. */
export class VarnelReaderTypographyText extends texts('reader.typography', {
  externalMediaUnavailable: plain,
  openExternalMedia: plain,
  returnToSourceLink: plain,
  printedPage: format('label'),
  sourceEmphasis: plain,
  viewOriginalTable: plain,
  viewTranslatedTable: plain,
}) {}

import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The buttons of the reader's bottom bar. */
export class VarnelReaderChromeText extends texts('reader.chrome', {
  annotation: plain,
  appearance: plain,
  directory: plain,
  settings: plain,
}) {}

export class VarnelReaderBookmarkText extends texts('reader.bookmark', {
  add: plain,
  remove: plain,
  added: plain,
  removed: plain,
  failed: plain,
}) {}

export class VarnelReaderProgressBarText extends texts('reader.progressBar', {
  chapterLabel: format('chapter', 'title'),
  chapterPercent: format('chapter', 'percent'),
  previousChapter: plain,
  /** A short button: to the next chapter. */
  nextChapter: plain,
  returnPrevious: plain,
  sliderSemanticLabel: plain,
  trialBoundaryHint: format('chapter'),
  untranslatedBoundaryHint: format('chapter'),
  untranslatedBoundaryWithoutChapter: plain,
}) {}

/** The choice among a book's languages. */
export class VarnelReaderLanguageText extends texts('reader.language', {
  current: plain,
  semanticLabel: plain,
}) {}

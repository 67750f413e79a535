import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderProgressBarText extends texts('reader.progressBar', {
  chapterLabel: format('chapter', 'title'),
  chapterPercent: format('chapter', 'percent'),
  previousChapter: plain,
  nextChapter: plain,
  returnPrevious: plain,
  sliderSemanticLabel: plain,
  trialBoundaryHint: format('chapter'),
  untranslatedBoundaryHint: format('chapter'),
  untranslatedBoundaryWithoutChapter: plain,
}) {}

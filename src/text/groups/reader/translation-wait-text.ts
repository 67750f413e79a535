import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Shown while a chapter is being translated. */
export class VarnelReaderTranslationWaitText extends texts('reader.translationWait', {
  editionEyebrow: format('language'),
  waitingTitle: format('language'),
  waitingSubtitle: plain,
}) {}

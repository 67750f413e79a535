import { isGuest } from '../../../core/present-account'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderExplainSheet } from '../explain/explain-sheet'

type Controller = Pick<ReaderController, 'core' | 'explain'>

const mostParagraphs = 3
const mostCharacters = 1000

/** What "explain" does for selected words; null where they can't be explained. */
export function explainActionOf({ core, explain }: Controller, selection: ReaderTextSelection): (() => void) | null {
  const request = explain.requestOf(selection)
  if (!request) return null
  return () => {
    if (request.paragraphs.length > mostParagraphs || request.selectedText.length > mostCharacters) {
      return VarnelToast.show(textNow(VarnelReaderExplainText).tooLong)
    }
    const onReloadChapter = () => void core.refresh(request.chapterId)
    void ReaderExplainSheet.show(request, { session: explain.session, onReloadChapter })
  }
}

export function openExplainMark({ core, explain }: Controller, { record, chapterId }: ReaderExplainMark): void {
  const onReloadChapter = () => void core.refresh(chapterId)
  const options = { session: explain.session, onReloadChapter, canFeedback: !isGuest() }
  void ReaderExplainSheet.showRecord(record, options)
}

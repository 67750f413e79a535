import type { ReadonlySignal } from '@preact/signals'
import type { AnyExplainRequest } from '../../../api/reader/explain-request'
import { isGuest } from '../../../core/present-account'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import type { ReaderExplainSession } from '../../session/explain/explain-session'
import { ReaderExplainSheet } from '../explain/explain-sheet'

/** Words that can be explained, and those that were. */
export interface ExplainedWords {
  readonly session: ReaderExplainSession
  readonly requestOf: (selection: ReaderTextSelection) => AnyExplainRequest | null
  /** Asks again for a chapter whose words have changed. */
  readonly reload: (chapterId: string) => void
  /** They belong to a book of the reader's own. */
  readonly isPersonal?: boolean
  /** The reader may see the book no more. */
  readonly closeWhen?: ReadonlySignal<boolean>
}

const mostParagraphs = 3
const mostCharacters = 1000

/** What "explain" does for selected words; null where they can't be explained. */
export function explainActionOf(text: ExplainedWords, selection: ReaderTextSelection): (() => void) | null {
  const request = text.requestOf(selection)
  if (!request) return null
  return () => {
    if (request.paragraphs.length > mostParagraphs || request.selectedText.length > mostCharacters) {
      return VarnelToast.show(textNow(VarnelReaderExplainText).tooLong)
    }
    const onReloadChapter = () => text.reload(selection.chapterId)
    void ReaderExplainSheet.show(request, { session: text.session, onReloadChapter, closeWhen: text.closeWhen })
  }
}

export function openExplainMark(
  { session, reload, isPersonal, closeWhen }: ExplainedWords,
  { record, chapterId }: ReaderExplainMark,
): void {
  const onReloadChapter = () => reload(chapterId)
  void ReaderExplainSheet.showRecord(record, {
    session,
    onReloadChapter,
    canFeedback: !isGuest(),
    isPersonal,
    closeWhen,
  })
}

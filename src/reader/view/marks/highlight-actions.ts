import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import type { Sent } from '../../../net/sent'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ReaderHighlightSheet } from '../../engine/highlights/highlight-sheet'
import type { ReaderHighlightSheetHost } from '../../engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderHighlightMark } from '../../engine/values/highlight-mark'
import type { BookHighlights } from '../../session/book-highlights'
import { type ExplainedWords, openExplainMark } from './explain-actions'

/** The marks of one reader, and the explanations that may lie under them. */
interface Marks {
  readonly highlights: BookHighlights
  readonly explain: ExplainedWords & Required<Pick<ReaderHighlightSheetHost, 'overlappingExplanation'>>
}

export async function highlightSelection({ highlights }: Marks, selection: ReaderTextSelection): Promise<void> {
  const made = highlights.create(selection)
  if (made && (await isSaved(made.saved))) {
    VarnelToast.show(textNow(VarnelReaderHighlightText).created)
    track(highlights, made.id)
  }
}

/** Highlights the words and lets the reader write a note on them at once, while the highlight is on its way. */
export async function noteOnSelection(marks: Marks, selection: ReaderTextSelection): Promise<void> {
  const { highlights } = marks
  const made = highlights.create(selection)
  if (!made) return
  const [saved] = await Promise.all([isSaved(made.saved), showSheet(marks, made.id, { focusNote: true })])
  if (saved) track(highlights, made.id)
}

export async function openHighlight(marks: Marks, { id }: ReaderHighlightMark): Promise<void> {
  const highlight = marks.highlights.find(id)
  if (!highlight) return
  if (highlight.isLocal) VarnelToast.show(textNow(VarnelReaderHighlightText).pending)
  else await showSheet(marks, id)
}

/** The sheet of a highlight, and after it that of the explanation which the reader chose there. */
async function showSheet(marks: Marks, id: string, options?: { readonly focusNote: boolean }): Promise<void> {
  const { highlights, explain } = marks
  const host = { ...highlights.sheetHost, overlappingExplanation: explain.overlappingExplanation }
  const explanation = await ReaderHighlightSheet.show(id, host, { ...options, closeWhen: explain.closeWhen })
  if (explanation) openExplainMark(explain, explanation)
}

/** False when the reader has heard why not, or has to wait for a better line. */
async function isSaved(saved: Promise<Sent<unknown>>): Promise<boolean> {
  const sent = await saved
  if (sent.end === 'done') return true
  const { saveFailed, pending } = textNow(VarnelReaderHighlightText)
  const { failure } = sent
  const isOfText =
    failure instanceof BackendApiError && (failure.isChapterSourceChanged || failure.isChapterSourceUpdating)
  if (sent.end === 'unknown') VarnelToast.show(pending)
  else VarnelToast.show(isOfText ? backendMessageOr(failure, saveFailed) : saveFailed)
  return false
}

function track(highlights: BookHighlights, id: string): void {
  const highlight = highlights.find(id)
  if (highlight) highlights.trackCreated(highlight)
}

import type { ReaderHighlight } from '../../../api/reader/highlight'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'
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
  const highlight = await create(highlights, selection)
  if (!highlight) return
  VarnelToast.show(textNow(VarnelReaderHighlightText).created)
  highlights.trackCreated(highlight)
}

/** Highlights the words and lets the reader write a note on them at once. */
export async function noteOnSelection(marks: Marks, selection: ReaderTextSelection): Promise<void> {
  const { highlights } = marks
  const highlight = await create(highlights, selection)
  if (!highlight) return
  await showSheet(marks, highlight.highlightId, { focusNote: true })
  highlights.trackCreated(highlight)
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
  const explanation = await ReaderHighlightSheet.show(id, host, options)
  if (explanation) openExplainMark(explain, explanation)
}

async function create(highlights: BookHighlights, selection: ReaderTextSelection): Promise<ReaderHighlight | null> {
  try {
    return await highlights.create(selection)
  } catch (thrown) {
    const failure = asFailure(thrown)
    const { saveFailed } = textNow(VarnelReaderHighlightText)
    const isOfText =
      failure instanceof BackendApiError && (failure.isChapterSourceChanged || failure.isChapterSourceUpdating)
    VarnelToast.show(isOfText ? backendMessageOr(failure, saveFailed) : saveFailed)
    return null
  }
}

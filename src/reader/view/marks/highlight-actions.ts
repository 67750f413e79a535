import type { ReaderHighlight } from '../../../api/reader/highlight'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ReaderHighlightSheet } from '../../engine/highlights/highlight-sheet'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderHighlightMark } from '../../engine/values/highlight-mark'
import type { ReaderController } from '../../session/reader-controller'
import type { ReaderHighlights } from '../../session/reader-highlights'
import { openExplainMark } from './explain-actions'

type Controller = Pick<ReaderController, 'highlights' | 'explain'>

export async function highlightSelection({ highlights }: Controller, selection: ReaderTextSelection): Promise<void> {
  const highlight = await create(highlights, selection)
  if (!highlight) return
  VarnelToast.show(textNow(VarnelReaderHighlightText).created)
  highlights.trackCreated(highlight)
}

/** Highlights the words and lets the reader write a note on them at once. */
export async function noteOnSelection(controller: Controller, selection: ReaderTextSelection): Promise<void> {
  const { highlights } = controller
  const highlight = await create(highlights, selection)
  if (!highlight) return
  await showSheet(controller, highlight.highlightId, { focusNote: true })
  highlights.trackCreated(highlight)
}

export async function openHighlight(controller: Controller, { id }: ReaderHighlightMark): Promise<void> {
  const highlight = controller.highlights.find(id)
  if (!highlight) return
  if (highlight.isLocal) VarnelToast.show(textNow(VarnelReaderHighlightText).pending)
  else await showSheet(controller, id)
}

/** The sheet of a highlight, and after it that of the explanation which the reader chose there. */
async function showSheet(controller: Controller, id: string, options?: { readonly focusNote: boolean }): Promise<void> {
  const { highlights, explain } = controller
  const host = { ...highlights.sheetHost, overlappingExplanation: explain.overlapping }
  const explanation = await ReaderHighlightSheet.show(id, host, options)
  if (explanation) openExplainMark(explain, explanation)
}

async function create(highlights: ReaderHighlights, selection: ReaderTextSelection): Promise<ReaderHighlight | null> {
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

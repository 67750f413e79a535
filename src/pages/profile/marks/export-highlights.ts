import type { ReaderHighlight } from '../../../api/reader/highlight'
import { developerLog } from '../../../core/developer-log'
import { asFailure } from '../../../platform/failure'
import { saveTextFile } from '../../../platform/save-file'
import { share } from '../../../platform/share'
import { highlightsMarkdown } from '../../../text/groups/profile/highlights-markdown'
import { VarnelNotesHighlightsPageText } from '../../../text/groups/profile/notes-highlights-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'

interface Exported {
  readonly highlights: readonly ReaderHighlight[]
  /** There are more than an export can hold. */
  readonly isCut?: boolean
}

/** Hands highlights and notes to another app of the reader's, as text. */
export async function exportHighlights(gather: () => Promise<Exported>): Promise<void> {
  const text = textNow(VarnelNotesHighlightsPageText)
  try {
    const { highlights, isCut = false } = await gather()
    if (highlights.length === 0) VarnelToast.show(text.exportEmpty)
    else await handOver(text.exportHeading, highlightsMarkdown(text, highlights, { isCut }))
  } catch (thrown) {
    developerLog('exportHighlights', 'nothing was exported', asFailure(thrown))
    VarnelToast.show(text.exportFailed)
  }
}

/** Browsers only share and copy for a moment after a tap. Later the text becomes a file. */
async function handOver(title: string, text: string): Promise<void> {
  try {
    const way = await share({ title, text })
    if (way === 'copied') VarnelToast.show(textNow(VarnelReaderHighlightText).copied)
  } catch (thrown) {
    developerLog('exportHighlights', 'becomes a file', asFailure(thrown))
    saveTextFile(`${title}.md`, text)
  }
}

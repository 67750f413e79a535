import type { ReaderHighlight } from '../../api/reader/highlight'
import { navigator } from '../../navigation/navigator'
import { VarnelNotesHighlightsPageText } from '../../text/groups/profile/notes-highlights-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { ReaderRouteArgs } from '../route-arguments/reader-route-args'

/** Opens a work at a highlight. Where its words are gone, at the beginning of their chapter. */
export function openHighlight(highlight: ReaderHighlight): void {
  const { workId, chapterId, sourceLocale, paragraphIndex, selectionStartOffset, anchorStatus } = highlight
  if (workId === '') return
  if (!highlight.available) {
    VarnelToast.show(textNow(VarnelNotesHighlightsPageText).unavailable)
    return
  }
  const anchor = anchorStatus === 'orphaned' ? undefined : { paragraphIndex, charStart: selectionStartOffset }
  const place = chapterId === '' ? {} : { chapterId, anchor }
  void navigator.push('/reader', new ReaderRouteArgs(workId, { contentLocale: sourceLocale ?? undefined, ...place }))
}

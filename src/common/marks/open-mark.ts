import type { ReaderBookmark } from '../../api/reader/bookmark'
import type { ReaderHighlight } from '../../api/reader/highlight'
import { navigator } from '../../navigation/navigator'
import { VarnelNotesHighlightsPageText } from '../../text/groups/profile/notes-highlights-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { PersonalLibraryReaderArgs } from '../route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../route-arguments/reader-route-args'

/** Opens a book at a highlight. Where its words are gone, at the beginning of their chapter. */
export function openHighlight(highlight: ReaderHighlight): void {
  const { workId, chapterId, personalBookId, personalUnitId, sourceLocale, anchorStatus } = highlight
  if (!isOpenToReader(highlight)) return
  if (personalBookId !== '') {
    openPersonal(personalBookId, { unitId: personalUnitId || undefined, highlight })
    return
  }
  const { paragraphIndex, selectionStartOffset } = highlight
  const anchor = anchorStatus === 'orphaned' ? undefined : { paragraphIndex, charStart: selectionStartOffset }
  openWork(workId, { contentLocale: sourceLocale ?? undefined, ...(chapterId !== '' && { chapterId, anchor }) })
}

export function openBookmark(bookmark: ReaderBookmark): void {
  const { workId, chapterId, personalBookId, personalUnitId, personalPosition, position, locale } = bookmark
  if (!isOpenToReader(bookmark)) return
  if (personalBookId !== '') {
    openPersonal(personalBookId, {
      unitId: personalUnitId || undefined,
      bookmarkPosition: personalPosition ?? undefined,
    })
    return
  }
  openWork(workId, {
    contentLocale: position?.sourceLocale || locale || undefined,
    ...(chapterId !== '' && { chapterId, bookmarkPosition: position ?? undefined }),
  })
}

const openPersonal = (bookId: string, options: PersonalLibraryReaderArgs['options']) =>
  void navigator.push('/shelf/personal-library/reader', new PersonalLibraryReaderArgs(bookId, options))

const openWork = (workId: string, options: ReaderRouteArgs['options']) => {
  if (workId !== '') void navigator.push('/reader', new ReaderRouteArgs(workId, options))
}

function isOpenToReader({ available }: { readonly available: boolean }): boolean {
  if (!available) VarnelToast.show(textNow(VarnelNotesHighlightsPageText).unavailable)
  return available
}

import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { openBookSharing } from '../../../common/own-books/share-sheet'
import { find } from '../../../core/registry'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import type { ReaderPanel } from '../../session/reader-panels'
import { BookBars } from '../book-bars'
import { ReaderMiniActions } from '../marks/mini-actions'
import { PersonalLibraryDirectorySheet } from './personal-library-directory-sheet'

interface OwnBookBarsProps {
  readonly controller: PersonalLibraryReaderController
}

const panels: readonly ReaderPanel[] = ['directory', 'annotation', 'settings', 'appearance']

/** The bars over the text of an own book, with what their buttons do. */
export function OwnBookBars({ controller }: OwnBookBarsProps) {
  const { bookmarks, comments, core } = controller
  const canAnnotate = core.canAnnotate.value
  const { directionOfTag } = VarnelTypographyLocale
  const { isSharingEnabled } = find(personalLibrarySession)
  const book = core.detail.value?.book
  const chapter = core.chapter.value
  return (
    <BookBars
      reader={controller}
      title={book?.title ?? ''}
      titleDirection={directionOfTag(core.sourceLocale.value)}
      chapterTitle={chapter?.title ?? ''}
      chapterDirection={directionOfTag(chapter?.locale)}
      onShare={
        book?.isOwner && isSharingEnabled.value ? () => void openBookSharing(core.bookId, book.title) : undefined
      }
      panels={canAnnotate ? panels : panels.filter((panel) => panel !== 'annotation')}
      notesLabel={useText(VarnelReaderHighlightText).notesTab}
      showDirectory={() => PersonalLibraryDirectorySheet.show(controller)}
      pageActions={
        <ReaderMiniActions
          onComments={comments.isOffered.value ? () => comments.openUnit() : undefined}
          bookmarks={canAnnotate ? bookmarks : undefined}
        />
      }
    />
  )
}

import { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import type { RoutesOf } from '../../navigation/route'

export const ownBooksRoutes: RoutesOf<
  '/shelf/personal-library/import' | '/shelf/personal-library/book' | '/shelf/personal-library/reader'
> = {
  '/shelf/personal-library/import': { load: () => import('../../pages/own-books/personal-library-import-page') },
  '/shelf/personal-library/book': {
    load: () => import('../../pages/own-books/personal-library-book-page'),
    address: ({ bookId }) => (bookId ? new PersonalLibraryBookArgs(bookId) : null),
  },
  '/shelf/personal-library/reader': {
    load: () => import('../../reader/view/own-books/personal-reader-page'),
    address: ({ bookId, unitId }) => (bookId ? new PersonalLibraryReaderArgs(bookId, { unitId }) : null),
  },
}

import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const ownBooksRoutes: RoutesOf<
  '/shelf/personal-library/import' | '/shelf/personal-library/book' | '/shelf/personal-library/reader'
> = {
  '/shelf/personal-library/import': placeholder,
  '/shelf/personal-library/book': placeholder,
  '/shelf/personal-library/reader': {
    load: () => import('../../reader/view/own-books/personal-reader-page'),
    address: ({ bookId, unitId }) => (bookId ? new PersonalLibraryReaderArgs(bookId, { unitId }) : null),
  },
}

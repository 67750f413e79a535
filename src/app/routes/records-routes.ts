import { ReadingMarksBookArgs } from '../../common/route-arguments/records-routes'
import type { RoutesOf } from '../../navigation/route'

export const recordsRoutes: RoutesOf<
  | '/profile/notes-highlights'
  | '/profile/reading-marks'
  | '/profile/reading-marks/book'
  | '/profile/recently-viewed'
  | '/profile/reading-week'
  | '/profile/liked-content'
  | '/profile/my-ratings'
> = {
  '/profile/notes-highlights': { load: () => import('../../pages/profile/marks/notes-highlights-page') },
  '/profile/reading-marks': { load: () => import('../../pages/profile/marks/reading-marks-page') },
  '/profile/reading-marks/book': {
    load: () => import('../../pages/profile/marks/reading-marks-book-page'),
    address: ({ workId, title = '' }) => (workId ? new ReadingMarksBookArgs(workId, title) : null),
  },
  '/profile/recently-viewed': { load: () => import('../../pages/profile/records/recently-viewed-page') },
  '/profile/reading-week': { load: () => import('../../pages/profile/reading-week/reading-week-page') },
  '/profile/liked-content': { load: () => import('../../pages/profile/records/liked-content-page') },
  '/profile/my-ratings': { load: () => import('../../pages/profile/records/my-ratings-page') },
}

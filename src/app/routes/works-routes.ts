import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import type { RoutesOf } from '../../navigation/route'

const bookDetail = ({ workId }: Readonly<Record<string, string>>) => (workId ? new BookDetailArguments(workId) : null)

export const worksRoutes: RoutesOf<'/reader' | '/book-detail' | '/book-detail/reviews'> = {
  '/reader': {
    load: () => import('../../reader/view/reader-page'),
    guests: true,
    address: ({ workId, chapterId }) => (workId ? new ReaderRouteArgs(workId, { chapterId }) : null),
  },
  '/book-detail': {
    load: () => import('../../pages/book-detail/book-detail-page'),
    guests: true,
    address: bookDetail,
  },
  '/book-detail/reviews': {
    load: () => import('../../pages/book-detail/book-reviews-page'),
    guests: true,
    address: bookDetail,
  },
}

import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import type { RoutesOf } from '../../navigation/route'

const booklist = ({ collectionId, discussionId, replyId, openDiscussion }: Readonly<Record<string, string>>) =>
  collectionId
    ? new BooklistDetailArgs(collectionId, { discussionId, replyId, openDiscussion: openDiscussion === 'true' })
    : null

export const booklistRoutes: RoutesOf<
  | '/booklist-detail'
  | '/discussion-detail'
  | '/shelf/collection-manage'
  | '/explore/ai-booklist-create'
  | '/explore/booklists'
> = {
  '/booklist-detail': {
    load: () => import('../../pages/booklist/booklist-detail-page'),
    guests: true,
    address: booklist,
  },
  '/discussion-detail': {
    load: () => import('../../pages/booklist/discussion-post-page'),
    guests: true,
    address: booklist,
  },
  '/shelf/collection-manage': { load: () => import('../../pages/shelf/collection-manage-page') },
  '/explore/ai-booklist-create': { load: () => import('../../pages/explore/ai-booklist-page') },
  '/explore/booklists': { load: () => import('../../pages/explore/public-booklists-page'), guests: true },
}

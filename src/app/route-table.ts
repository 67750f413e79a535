import { ReaderRouteArgs } from '../common/route-arguments/reader-route-args'
import {
  BookDetailArguments,
  BooklistDetailArgs,
  EssayDetailArgs,
  EssayTopicArgs,
  UserHomeArgs,
} from '../common/route-arguments/routes'
import type { RouteTable } from '../navigation/route'
import { tabPages } from './shell/tab-page'

/** What a route shows until its page is built. */
const placeholder = { load: () => import('./placeholder/placeholder-page') }

const bookDetail = ({ workId }: Readonly<Record<string, string>>) => (workId ? new BookDetailArguments(workId) : null)
const booklist = ({ collectionId, discussionId, replyId, openDiscussion }: Readonly<Record<string, string>>) =>
  collectionId
    ? new BooklistDetailArgs(collectionId, { discussionId, replyId, openDiscussion: openDiscussion === 'true' })
    : null

/** Every screen of the app by the name it is opened with: its file, who may enter, and what an address of it means. */
export const routeTable: RouteTable = {
  '/safety': { load: () => import('../pages/safety/safety-page') },
  '/splash': { load: () => import('./splash/splash-page'), guests: true, transition: 'none' },
  '/login': { load: () => import('../pages/sign-in/auth-login-page'), guests: true },
  '/login/password-recovery': { load: () => import('../pages/sign-in/password-recovery-page'), guests: true },
  '/onboarding': { ...placeholder, transition: 'none' },
  '/': { load: () => import('./shell/application-page'), guests: true },
  '/home': { load: tabPages.home.asRoute, guests: true },
  '/explore': { load: tabPages.explore.asRoute, guests: true },
  '/create-center': { load: tabPages.createCenter.asRoute },
  '/shelf': { load: tabPages.shelf.asRoute },
  '/shelf/collection-manage': { load: () => import('../pages/shelf/collection-manage-page') },
  '/shelf/personal-library/import': placeholder,
  '/shelf/personal-library/book': placeholder,
  '/shelf/personal-library/reader': placeholder,
  '/profile': { load: tabPages.profile.asRoute },
  '/reader': {
    load: () => import('../reader/view/reader-page'),
    guests: true,
    address: ({ workId, chapterId }) => (workId ? new ReaderRouteArgs(workId, { chapterId }) : null),
  },
  '/book-detail': {
    load: () => import('../pages/book-detail/book-detail-page'),
    guests: true,
    address: bookDetail,
  },
  '/book-detail/reviews': {
    load: () => import('../pages/book-detail/book-reviews-page'),
    guests: true,
    address: bookDetail,
  },
  '/discussion-detail': {
    load: () => import('../pages/booklist/discussion-post-page'),
    guests: true,
    address: booklist,
  },
  '/booklist-detail': {
    load: () => import('../pages/booklist/booklist-detail-page'),
    guests: true,
    address: booklist,
  },
  '/user-home': {
    load: () => import('../pages/users/user-home-page'),
    guests: ({ userId }) => userId !== null,
    address: ({ userId }) => new UserHomeArgs(userId || null),
  },
  '/essay-detail': {
    load: () => import('../pages/essays/essay-detail-page'),
    guests: true,
    address: ({ essayId }) => (essayId ? new EssayDetailArgs(essayId) : null),
  },
  '/essay-detail/topic': {
    load: () => import('../pages/essays/essay-topic-page'),
    guests: true,
    address: ({ topicKey }) => (topicKey ? new EssayTopicArgs(topicKey) : null),
  },
  '/home/search': { ...placeholder, guests: true },
  '/home/notification-center': placeholder,
  '/home/notification-group': placeholder,
  '/home/direct-message-requests': placeholder,
  '/direct-message': placeholder,
  '/explore/ai-booklist-create': { load: () => import('../pages/explore/ai-booklist-page') },
  '/explore/work-list': { load: () => import('../pages/explore/work-list-page'), guests: true },
  '/explore/rankings': { load: () => import('../pages/explore/rankings-page'), guests: true },
  '/explore/booklists': { load: () => import('../pages/explore/public-booklists-page'), guests: true },
  '/create-center/drafts': placeholder,
  '/create-center/publish-flow': placeholder,
  '/create-center/update-serial': placeholder,
  '/create-center/essay-compose': placeholder,
  '/create-center/selection': placeholder,
  '/create-center/creator-work-detail': placeholder,
  '/create-center/creator-work-stats': placeholder,
  '/profile/profile-edit': placeholder,
  '/profile/profile-edit/avatar-crop': placeholder,
  '/profile/notes-highlights': placeholder,
  '/profile/reading-marks': placeholder,
  '/profile/reading-marks/book': placeholder,
  '/profile/recently-viewed': placeholder,
  '/profile/spending': placeholder,
  '/profile/spending/recharge': placeholder,
  '/profile/creator-benefits': placeholder,
  '/profile/feedback': { load: () => import('../pages/settings/feedback-page') },
  '/profile/reading-week': placeholder,
  '/profile/liked-content': placeholder,
  '/profile/essay-favorites': placeholder,
  '/profile/settings': { load: () => import('../pages/settings/settings-page') },
  '/profile/settings/language': { load: () => import('../pages/settings/language-settings-page'), guests: true },
  '/profile/settings/reading-preferences': placeholder,
  '/profile/settings/notifications': placeholder,
  '/profile/settings/privacy': placeholder,
  '/profile/settings/account-security': placeholder,
  '/profile/settings/account-security/bind-identity': placeholder,
  '/profile/settings/account-security/change-password': placeholder,
  '/profile/my-ratings': placeholder,
  '/profile/follow-list': placeholder,
}

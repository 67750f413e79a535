import { BooklistDetailArgs } from '../common/route-arguments/booklist-routes'
import { CreatorWorkArgs, CreatorWorkStatsArgs } from '../common/route-arguments/create-center-routes'
import { EssayDetailArgs, EssayTopicArgs } from '../common/route-arguments/essay-routes'
import {
  DirectMessageChatArgs,
  notificationFilters,
  notificationGroups,
} from '../common/route-arguments/message-routes'
import { PersonalLibraryBookArgs } from '../common/route-arguments/own-books-routes'
import { FollowListArgs, UserHomeArgs } from '../common/route-arguments/people-routes'
import { PersonalLibraryReaderArgs } from '../common/route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../common/route-arguments/reader-route-args'
import { ReadingMarksBookArgs } from '../common/route-arguments/records-routes'
import { BookDetailArguments } from '../common/route-arguments/works-routes'
import type { RouteTable } from '../navigation/route'

type Parameters = Readonly<Record<string, string>>

const bookDetail = ({ workId }: Parameters) => (workId ? new BookDetailArguments(workId) : null)

const booklist = ({ collectionId, discussionId, replyId, openDiscussion }: Parameters) =>
  collectionId
    ? new BooklistDetailArgs(collectionId, { discussionId, replyId, openDiscussion: openDiscussion === 'true' })
    : null

const oneOf = <const Word extends string>(words: readonly Word[], word: string | undefined): Word =>
  words.find((it) => it === word) ?? words[0]!

/** Every screen of the app by the name it is opened with: who may enter, and what an address of it means. */
export const routeTable: RouteTable = {
  '/': { guests: true },
  '/splash': { guests: true, transition: 'none' },

  // These open the main page with that tab in front, as the guard knows.
  '/home': { guests: true },
  '/explore': { guests: true },
  '/create-center': {},
  '/shelf': {},
  '/profile': {},

  '/login': { guests: true },
  '/login/password-recovery': { guests: true },
  '/onboarding': { transition: 'none' },
  '/safety': {},

  '/reader': {
    guests: true,
    address: ({ workId, chapterId }) => (workId ? new ReaderRouteArgs(workId, { chapterId }) : null),
  },
  '/book-detail': { guests: true, address: bookDetail },
  '/book-detail/reviews': { guests: true, address: bookDetail },

  '/shelf/personal-library/import': {},
  '/shelf/personal-library/book': { address: ({ bookId }) => (bookId ? new PersonalLibraryBookArgs(bookId) : null) },
  '/shelf/personal-library/reader': {
    address: ({ bookId, unitId }) => (bookId ? new PersonalLibraryReaderArgs(bookId, { unitId }) : null),
  },

  '/booklist-detail': { guests: true, address: booklist },
  '/discussion-detail': { guests: true, address: booklist },
  '/shelf/collection-manage': {},
  '/explore/ai-booklist-create': {},
  '/explore/booklists': { guests: true },

  '/explore/work-list': { guests: true },
  '/explore/rankings': { guests: true },
  // From the side where its button stands.
  '/home/search': { guests: true, transition: 'mirrored' },

  '/user-home': {
    guests: ({ userId }) => userId !== null,
    address: ({ userId }) => new UserHomeArgs(userId || null),
  },
  '/profile/follow-list': {
    address: ({ userId, kind }) =>
      userId ? new FollowListArgs(userId, kind === 'followers' ? kind : 'following') : null,
  },

  '/essay-detail': { guests: true, address: ({ essayId }) => (essayId ? new EssayDetailArgs(essayId) : null) },
  '/essay-detail/topic': { guests: true, address: ({ topicKey }) => (topicKey ? new EssayTopicArgs(topicKey) : null) },
  '/create-center/essay-compose': {},
  '/profile/essay-favorites': {},

  '/home/notification-center': { address: ({ filter }) => oneOf(notificationFilters, filter) },
  '/home/notification-group': { address: ({ group }) => oneOf(notificationGroups, group) },
  '/home/direct-message-requests': {},
  '/direct-message': { address: ({ peerUserId }) => (peerUserId ? new DirectMessageChatArgs(peerUserId) : null) },

  '/create-center/drafts': {},
  '/create-center/publish-flow': { address: ({ draftId }) => draftId },
  '/create-center/update-serial': {},
  '/create-center/selection': {},
  '/create-center/creator-work-detail': {
    address: ({ workId, serialDraft }) => (workId ? new CreatorWorkArgs(workId, serialDraft === 'true') : null),
  },
  '/create-center/creator-work-stats': {
    address: ({ workId }) => (workId ? new CreatorWorkStatsArgs(workId) : null),
  },

  '/profile/spending': {},
  '/profile/spending/recharge': {},
  '/profile/creator-benefits': {},

  '/profile/notes-highlights': {},
  '/profile/reading-marks': {},
  '/profile/reading-marks/book': {
    address: ({ workId, title = '' }) => (workId ? new ReadingMarksBookArgs(workId, title) : null),
  },
  '/profile/recently-viewed': {},
  '/profile/reading-week': {},
  '/profile/liked-content': {},
  '/profile/my-ratings': {},

  '/profile/profile-edit': {},
  // A picture has no address.
  '/profile/profile-edit/avatar-crop': { address: () => null },
  '/profile/feedback': {},
  '/profile/settings': {},
  '/profile/settings/language': { guests: true },
  '/profile/settings/reading-preferences': {},
  '/profile/settings/notifications': {},
  '/profile/settings/privacy': { guests: true },
  '/profile/settings/account-security': {},
  '/profile/settings/account-security/bind-identity': {},
  '/profile/settings/account-security/change-password': {},
}

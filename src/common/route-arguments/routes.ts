import type { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { RankingQuestion } from '../../api/explore/explore-api'
import type { ExploreTypeCardKind } from '../../api/explore/type-card-kind'
import type { SafetyTarget } from '../../api/safety/safety-target'
import type { AuthLoginRedirect } from './auth-login-redirect'
import type { PersonalLibraryReaderArgs } from './personal-library-reader-args'
import type { ReaderRouteArgs } from './reader-route-args'

/** Which work "/book-detail" shows. */
export class BookDetailArguments {
  constructor(
    readonly workId: string,
    /** Drawn in a sheet over the present page, which has no bar of its own. */
    readonly isInSheet?: boolean,
  ) {}
}

interface BooklistPlace {
  /** A discussion of the booklist, and a reply in it that is to be seen. */
  readonly discussionId?: string
  readonly replyId?: string
  /** Opens on the discussions instead of the works. */
  readonly openDiscussion?: boolean
}

export class BooklistDetailArgs {
  constructor(
    readonly collectionId: string,
    readonly place: BooklistPlace = {},
  ) {}
}

/** Whose home "/user-home" shows; null for the reader's own. */
export class UserHomeArgs {
  constructor(readonly userId: string | null) {}
}

interface EssayPlace {
  readonly openComments?: boolean
  readonly commentId?: string
  readonly replyId?: string
  /** The comment that led here is gone, which the reader should hear. */
  readonly missingComment?: boolean
}

export class EssayDetailArgs {
  constructor(
    readonly essayId: string,
    readonly place: EssayPlace = {},
  ) {}
}

export class EssayTopicArgs {
  constructor(
    readonly topicKey: string,
    readonly topicName = '',
  ) {}
}

/** The booklist to edit; opened without, the page makes a new one. */
export class CollectionManageArgs {
  constructor(
    readonly collectionId: string,
    readonly pickFirstBook = false,
  ) {}
}

/** With what the rankings open; everything can be changed there. */
export class RankingsArgs {
  constructor(
    readonly filter: {
      readonly board?: Exclude<RankingQuestion['board'], 'discussed'>
      readonly categoryKey?: string
      readonly bookTags?: BookTagSelection
    } = {},
  ) {}
}

export type WorkListKind = 'daily' | 'ranking' | 'recentUpdates' | 'topRated' | 'category'

export class WorkListArgs {
  constructor(
    readonly kind: WorkListKind,
    /** Of the kind "category". */
    readonly category?: ExploreTypeCardKind,
  ) {}
}

/** With what writing to us begins. */
export class FeedbackArgs {
  constructor(
    readonly category: 'content' | 'translation',
    readonly message: string | null,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/safety': SafetyTarget | undefined
    '/splash': undefined
    '/login': AuthLoginRedirect | undefined
    /** What the reader has entered so far to sign in by. */
    '/login/password-recovery': string | undefined
    '/onboarding': AuthLoginRedirect | undefined
    '/': undefined
    '/home': undefined
    '/explore': undefined
    '/create-center': undefined
    '/shelf': undefined
    '/shelf/collection-manage': CollectionManageArgs | undefined
    '/shelf/personal-library/import': undefined
    '/shelf/personal-library/book': undefined
    '/shelf/personal-library/reader': PersonalLibraryReaderArgs
    '/profile': undefined
    '/reader': ReaderRouteArgs
    '/book-detail': BookDetailArguments
    '/book-detail/reviews': BookDetailArguments
    '/discussion-detail': BooklistDetailArgs
    '/booklist-detail': BooklistDetailArgs
    '/user-home': UserHomeArgs
    '/essay-detail': EssayDetailArgs
    '/essay-detail/topic': EssayTopicArgs
    '/home/search': undefined
    '/home/notification-center': undefined
    '/home/notification-group': undefined
    '/home/direct-message-requests': undefined
    '/direct-message': undefined
    /** What the reader has already said they wish for; the page begins with it at once. */
    '/explore/ai-booklist-create': string | undefined
    '/explore/work-list': WorkListArgs | undefined
    '/explore/rankings': RankingsArgs | undefined
    '/explore/booklists': undefined
    '/create-center/drafts': undefined
    '/create-center/publish-flow': undefined
    '/create-center/update-serial': undefined
    /** The essay to change; without one a new one is written. */
    '/create-center/essay-compose': string | undefined
    '/create-center/selection': undefined
    '/create-center/creator-work-detail': undefined
    '/create-center/creator-work-stats': undefined
    '/profile/profile-edit': undefined
    '/profile/profile-edit/avatar-crop': undefined
    '/profile/notes-highlights': undefined
    '/profile/reading-marks': undefined
    '/profile/reading-marks/book': undefined
    '/profile/recently-viewed': undefined
    '/profile/spending': undefined
    '/profile/spending/recharge': undefined
    '/profile/creator-benefits': undefined
    '/profile/feedback': FeedbackArgs | undefined
    '/profile/reading-week': undefined
    '/profile/liked-content': undefined
    '/profile/essay-favorites': undefined
    '/profile/settings': undefined
    '/profile/settings/language': undefined
    '/profile/settings/reading-preferences': undefined
    '/profile/settings/notifications': undefined
    '/profile/settings/privacy': undefined
    '/profile/settings/account-security': undefined
    '/profile/settings/account-security/bind-identity': undefined
    '/profile/settings/account-security/change-password': undefined
    '/profile/my-ratings': undefined
    '/profile/follow-list': undefined
  }
}

/** Whose home "/user-home" shows; null for the reader's own. */
export class UserHomeArgs {
  constructor(readonly userId: string | null) {}
}

export type FollowListKind = 'following' | 'followers'

/** Whom somebody follows, or who follows them. */
export class FollowListArgs {
  constructor(
    readonly userId: string,
    readonly kind: FollowListKind,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/user-home': UserHomeArgs
    '/profile/follow-list': FollowListArgs
  }
}

/** Whose home "/user-home" shows; null for the reader's own. */
export class UserHomeArgs {
  constructor(readonly userId: string | null) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/user-home': UserHomeArgs
    '/profile/follow-list': undefined
  }
}

interface AuthLoginRedirectOptions {
  readonly arguments?: unknown
  /** Runs before the route opens. Lost when the page is reloaded; the reader then lands on the main page. */
  readonly onSignedIn?: () => void
  /** Only this account may follow the redirect: the one whose session expired. */
  readonly expectedUserId?: string
}

/** Where signing in leads. Without a route the reader only returns to where they were. */
export class AuthLoginRedirect {
  constructor(
    readonly route: string,
    readonly options: AuthLoginRedirectOptions = {},
  ) {}
}

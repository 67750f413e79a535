import type { Destination } from '../../navigation/route'

interface AuthLoginRedirectOptions {
  /** Runs before the page opens. Lost when the app is loaded anew; the reader then lands on the main page. */
  readonly onSignedIn?: () => void
  /** Only this account may follow the redirect: the one whose session expired. */
  readonly expectedUserId?: string
}

/** Where signing in leads. Without a destination the reader only returns to where they were. */
export class AuthLoginRedirect {
  constructor(
    readonly destination: Destination | null,
    readonly options: AuthLoginRedirectOptions = {},
  ) {}
}

import type { SafetyTarget } from '../../api/safety/safety-target'
import type { AuthLoginRedirect } from './auth-login-redirect'

declare module '../../navigation/route' {
  interface RouteArguments {
    '/login': AuthLoginRedirect | undefined
    /** What the reader has entered so far to sign in by. */
    '/login/password-recovery': string | undefined
    '/onboarding': AuthLoginRedirect | undefined
    '/safety': SafetyTarget | undefined
  }
}

import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { navigator } from '../../navigation/navigator'

const signInPages: readonly string[] = ['/login', '/login/password-recovery']

/** Takes a reader who has just signed in back to where they were, and on to what they wanted. New ones begin at the shell. */
export function leaveSignIn(redirect: AuthLoginRedirect | null, isNew: boolean): void {
  const names = navigator.pages.map(({ name }) => name)
  const below = names.slice(0, names.lastIndexOf('/login')).filter((name) => !signInPages.includes(name))
  const origin = isNew ? undefined : below.at(-1)
  if (origin === undefined) void navigator.replaceAll('/')
  else navigator.popUntil(({ kind, name }) => kind === 'page' && !signInPages.includes(name))
  redirect?.options.onSignedIn?.()
  if (redirect?.destination && redirect.destination.name !== origin) void navigator.go(redirect.destination)
}

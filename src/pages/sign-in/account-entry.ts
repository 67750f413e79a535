import { type AuthToken, saveAuthTokenFrom } from '../../api/auth/auth-token'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { ageBandFlow } from '../../common/age-band/age-band-flow'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { onboardingPreload } from '../../common/scene/film-preload'
import { SceneHandover } from '../../common/scene/scene-handover'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import type { Destination } from '../../navigation/route'
import { betterMoment } from '../../platform/better-moment'
import { asFailure, Failure } from '../../platform/failure'
import { i18nService } from '../../text/i18n-service'
import type { SignInAttempt } from './sign-in-attempt'

/** The server let the reader in and took it back before the app was open. */
export class SessionLostFailure extends Failure {}

/** How long a reader waits for what only makes the way in smoother, in milliseconds; it is taken over when it comes later. */
const patience = 3000
const atMost = (work: Promise<unknown>) => Promise.race([work, new Promise((resolve) => setTimeout(resolve, patience))])

/** What follows once the server has let a reader in. */
export class AccountEntry {
  private readonly storage = find(localStorageService)

  constructor(
    private readonly redirect: AuthLoginRedirect | null,
    /** Clears the view to the evening behind the panel, which leads into the first minutes of an account. */
    private readonly hidePanel: () => Promise<void>,
  ) {}

  async enter(token: AuthToken, attempt: SignInAttempt): Promise<void> {
    await this.store(token, attempt)
    await atMost(useAccountLanguage())
    if (!this.storage.hasStoredSession) throw new SessionLostFailure('The session ended while entering')
    if (!attempt.isCurrent) return
    const ages = find(ageBandFlow)
    if ((await ages.askIfPending(token.ageBand)) === 'restricted' || !attempt.isCurrent) return
    const { expectedUserId = token.userId } = this.redirect?.options ?? {}
    const redirect = expectedUserId === token.userId ? this.redirect : null
    if (this.storage.onboardingPending) return this.openOnboarding(redirect, attempt)
    void ages.showNoticeIfPending(token.ageBand)
    leaveSignIn(redirect)
  }

  private async openOnboarding(redirect: AuthLoginRedirect | null, attempt: SignInAttempt): Promise<void> {
    find(onboardingPreload).start()
    // The evening stays until the next page can take it over.
    const code = navigator.codeOf('/onboarding').catch(() => {})
    await Promise.all([this.hidePanel(), atMost(code)])
    if (!attempt.isCurrent) return
    SceneHandover.leave()
    const leadsOn = redirect?.destination ? redirect : new AuthLoginRedirect(placeBelow(), redirect?.options)
    void navigator.replaceAll('/onboarding', leadsOn)
  }

  private async store(token: AuthToken, attempt: SignInAttempt): Promise<void> {
    const { storage } = this
    saveAuthTokenFrom(storage, token)
    // At once: whoever reloads while the rest is on its way has a new account all the same.
    if (token.accountCreated) storage.setOnboardingPending(true)
    attempt.followSession()
    resetAccountScopedSessions({ signedInUserId: token.userId })
    try {
      await storage.flushSecrets()
    } catch (thrown) {
      // A session that the device cannot keep would end with the page: the reader is told, and not half signed in.
      if (attempt.isUndisturbed) {
        storage.clearAuthToken()
        attempt.followSession()
      }
      throw thrown
    }
  }
}

/** Until the server has said it, unless the reader chooses a language themselves. */
async function useAccountLanguage(isWanted = whileLanguageStands()): Promise<void> {
  try {
    const { interfaceLocale } = await find(userProfileApi).profile().ask()
    if (isWanted()) await find(i18nService).useAccountLocale(interfaceLocale)
  } catch (thrown) {
    const failure = asFailure(thrown)
    developerLog('AuthLoginController', '登录后对齐账号界面语言失败，按设备缓存进主页', failure)
    if (failure.isServerAway) void betterMoment().then(() => isWanted() && void useAccountLanguage(isWanted))
  }
}

function whileLanguageStands(): () => boolean {
  const { localeRevision } = find(i18nService)
  const [isSameAccount, revision] = [sameAccount(), localeRevision.peek()]
  return () => isSameAccount() && localeRevision.peek() === revision
}

/** The page from which somebody came to sign in, such as a book: the first minutes take its place, and lead back to it. */
function placeBelow(): Destination | null {
  const { pages } = navigator
  const below = pages.slice(0, pages.findIndex(isSignIn)).at(-1)
  return below && below.name !== '/' ? ({ name: below.name, args: below.args } as Destination) : null
}

const isSignIn = ({ name }: { readonly name: string }) => name === '/login' || name === '/login/password-recovery'

/** Takes the reader back to where they were, such as to comments that they want to answer, or on to what they wanted. */
function leaveSignIn(redirect: AuthLoginRedirect | null): void {
  const entries = navigator.entries.peek()
  const below = entries.slice(0, entries.findIndex(isSignIn))
  const place = redirect?.destination ? below.findLast(({ kind }) => kind === 'page') : below.at(-1)
  if (place) navigator.popUntil((entry) => entry === place)
  else void navigator.replaceAll('/')
  redirect?.options.onSignedIn?.()
  if (redirect?.destination) void navigator.go(redirect.destination)
}

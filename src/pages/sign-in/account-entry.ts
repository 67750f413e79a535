import { type AuthToken, saveAuthTokenFrom } from '../../api/auth/auth-token'
import type { UserProfileApi } from '../../api/profile/user-profile-api'
import type { AgeBandFlow } from '../../common/age-band/age-band-flow'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { asFailure, Failure } from '../../platform/failure'
import type { VarnelI18nService } from '../../text/i18n-service'
import { leaveSignIn } from './leave-sign-in'
import type { SignInAttempt } from './sign-in-attempt'

/** The server let the reader in and took it back before the app was open. */
export class SessionLostFailure extends Failure {}

/** What follows once the server has let a reader in. */
export class AccountEntry {
  constructor(
    private readonly storage: LocalStorageService,
    private readonly profileApi: UserProfileApi,
    private readonly i18n: VarnelI18nService,
    private readonly ageBandFlow: AgeBandFlow,
    private readonly redirect: AuthLoginRedirect | null,
  ) {}

  async enter(token: AuthToken, attempt: SignInAttempt): Promise<void> {
    await this.store(token, attempt)
    await this.useAccountLanguage()
    if (!this.storage.hasStoredSession) throw new SessionLostFailure('The session ended while entering')
    if (!attempt.isCurrent) return
    if ((await this.ageBandFlow.askIfPending(token.ageBand)) === 'restricted' || !attempt.isCurrent) return
    if (!token.accountCreated) void this.ageBandFlow.showNoticeIfPending(token.ageBand)
    const { expectedUserId = token.userId } = this.redirect?.options ?? {}
    leaveSignIn(expectedUserId === token.userId ? this.redirect : null, token.accountCreated)
  }

  private async store(token: AuthToken, attempt: SignInAttempt): Promise<void> {
    const { storage } = this
    saveAuthTokenFrom(storage, token)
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

  private async useAccountLanguage(): Promise<void> {
    try {
      const { interfaceLocale } = await this.profileApi.profile().ask()
      await this.i18n.useAccountLocale(interfaceLocale)
    } catch (thrown) {
      developerLog('AuthLoginController', '登录后对齐账号界面语言失败，按设备缓存进主页', asFailure(thrown))
    }
  }
}

import { type ReadonlySignal, signal } from '@preact/signals'
import { homeQuestion } from '../../api/home/first-words'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { isNearlyOver } from '../../core/usable-auth-token'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { destination } from '../../navigation/route'
import { BackendApiError } from '../../net/backend-api-error'
import { clientRuntimeApi } from '../../net/client-runtime-api'
import { ClientEnvironmentException } from '../../net/http-failures'
import { httpUtil } from '../../net/http-util'
import { Failure } from '../../platform/failure'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow } from '../../text/use-text'
import { refreshSession } from '../refresh-session'
import { SplashBootGuard } from './splash-boot-guard'
import { startPlace } from './start-place'

/** How long who has been here before waits for the server, in milliseconds: as long as a good one takes. */
const patience = 700

/** Decides, once a launch, where the reader goes: restores the session and opens the app as account or as guest. */
export class SplashController extends PageController {
  private readonly error = signal<string | null>(null)
  private readonly storage = find(localStorageService)
  private busy = false

  /** What keeps the app from opening; null while it is being found out. */
  get errorMessage(): ReadonlySignal<string | null> {
    return this.error
  }

  protected override onReady(): void {
    void this.checkSession()
  }

  /** Readers with a session, and guests who have been here before, find what the device has kept without the server as well. */
  private get isKnown(): boolean {
    const { hasUsableSession, hasStoredSession } = this.storage
    return (
      hasUsableSession || (!hasStoredSession && find(httpUtil).peek(homeQuestion.path, homeQuestion.options) !== null)
    )
  }

  checkSession = async (): Promise<void> => {
    if (this.busy) return
    this.busy = true
    this.error.value = null
    const impatience = setTimeout(() => this.isKnown && this.enterApp(), patience)
    try {
      await find(clientRuntimeApi).verify()
      await this.restoreSession()
      this.enterApp()
    } catch (thrown) {
      const isEnvironment = thrown instanceof ClientEnvironmentException
      if (isEnvironment && thrown.failure === 'unavailable' && this.isKnown) return this.enterApp()
      this.error.value = isEnvironment ? thrown.message : textNow(VarnelErrorText).requestFailed
      if (!isEnvironment) throw thrown
    } finally {
      clearTimeout(impatience)
      this.busy = false
    }
  }

  /**
   * Leaves the account as guest or as reader. Tokens that still serve are left alone: a refresh token is good for one
   * use, and whoever reloads the page before the answer to it is there would be signed out.
   */
  private async restoreSession(): Promise<void> {
    const { storage } = this
    if (storage.hasUsableAuthToken && !isNearlyOver(storage.authExpiresAt)) return
    try {
      if (!(await refreshSession(storage))) this.endSession()
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (thrown instanceof BackendApiError && thrown.httpStatus === 401) this.endSession()
      // The next request will try the refresh again.
      else developerLog('SplashController', '启动刷新令牌失败，保留本地未过期令牌进入主界面', thrown)
    }
  }

  private endSession(): void {
    if (this.storage.hasStoredSession) this.storage.clearAuthToken()
  }

  private enterApp(): void {
    if (this.isClosed) return
    const { storage } = this
    const { hasStoredSession: asksAge, onboardingPending } = storage
    const place = startPlace(storage)
    storage.takeReaderResume()
    SplashBootGuard.startAddress = null
    SplashBootGuard.bootCompleted = true
    if (onboardingPending) return void navigator.begin(destination('/onboarding'))
    navigator.begin(destination('/'), ...(place ? [place] : []))
    if (!place && asksAge) void followUpAge()
  }
}

/** Loaded on demand, since guests never need this code. */
async function followUpAge(): Promise<void> {
  const { ageBandFlow } = await import('../../common/age-band/age-band-flow')
  await find(ageBandFlow).afterColdStart()
}

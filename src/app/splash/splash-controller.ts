import { type ReadonlySignal, signal } from '@preact/signals'
import type { AgeBand } from '../../api/auth/age-band'
import type { AuthApi } from '../../api/auth/auth-api'
import type { AuthToken } from '../../api/auth/auth-token'
import { refreshStoredSession } from '../../api/auth/refresh-stored-session'
import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import type { ClientRuntimeApi } from '../../net/client-runtime-api'
import { ClientEnvironmentException } from '../../net/http-failures'
import { Failure } from '../../platform/failure'
import { SplashBootGuard } from './splash-boot-guard'

/** How long a reader whose session is still good waits for the server, in milliseconds. */
const patience = 4000

/** Decides, once a launch, where the reader goes: restores the session and opens the app as account or as guest. */
export class SplashController extends PageController {
  private readonly error = signal<string | null>(null)
  private busy = false
  private ageBand: AgeBand | null = null

  constructor(
    private readonly authApi: AuthApi,
    private readonly storage: LocalStorageService,
    private readonly runtimeApi: ClientRuntimeApi,
  ) {
    super()
  }

  /** What keeps the app from opening; null while it is being found out. */
  get errorMessage(): ReadonlySignal<string | null> {
    return this.error
  }

  protected override onReady(): void {
    void this.checkSession()
  }

  checkSession = async (): Promise<void> => {
    if (this.busy) return
    this.busy = true
    this.error.value = null
    const impatience = setTimeout(() => this.storage.hasUsableAuthToken && this.enter('/'), patience)
    try {
      await this.runtimeApi.verify()
      this.enter(await this.restoreSession())
    } catch (thrown) {
      if (!(thrown instanceof ClientEnvironmentException)) throw thrown
      // A session that is still good opens on what the device has kept.
      if (thrown.failure === 'unavailable' && this.storage.hasUsableAuthToken) this.enter('/')
      else this.error.value = thrown.message
    } finally {
      clearTimeout(impatience)
      this.busy = false
    }
  }

  /** The route to open. Whatever else changed the account meanwhile is left as it is. */
  private async restoreSession(): Promise<string> {
    const { storage } = this
    try {
      const keepAgeBand = (token: AuthToken) => {
        this.ageBand = token.ageBand
      }
      if (!(await refreshStoredSession(this.authApi, storage, keepAgeBand))) return this.enterAsGuest()
      return storage.onboardingPending ? '/onboarding' : '/'
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (thrown instanceof BackendApiError && thrown.httpStatus === 401) return this.enterAsGuest()
      // The next request will try the refresh again.
      developerLog('SplashController', '启动刷新令牌失败，保留本地未过期令牌进入主界面', thrown)
      return '/'
    }
  }

  private enterAsGuest(): string {
    if (this.storage.hasStoredSession) this.storage.clearAuthToken()
    return '/'
  }

  private enter(route: string): void {
    if (this.isClosed) return
    SplashBootGuard.bootCompleted = true
    const resume = this.storage.takeReaderResume()
    void navigator.replaceAll(route)
    if (!resume && route === '/' && this.ageBand) void followUpAge(this.ageBand)
    if (!resume || route !== '/' || this.storage.onboardingPending) return
    const args = resume.personal ? new PersonalLibraryReaderArgs(resume.id) : new ReaderRouteArgs(resume.id)
    requestAnimationFrame(() => {
      if (navigator.currentRoute === '/') void navigator.push('/reader', args)
    })
  }
}

/** Its code comes later, since it concerns readers with an account alone. */
async function followUpAge(ageBand: AgeBand): Promise<void> {
  const { ageBandFlow } = await import('../../common/age-band/age-band-flow')
  await find(ageBandFlow).afterColdStart(ageBand)
}

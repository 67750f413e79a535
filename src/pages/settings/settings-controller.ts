import { computed, signal } from '@preact/signals'
import { type AuthApi, authApi } from '../../api/auth/auth-api'
import type { AuthUser } from '../../api/auth/auth-user'
import { i18nLanguageApi, LanguageCatalog, languageNameIn } from '../../api/languages/i18n-language-api'
import type { UserProfile } from '../../api/profile/user-profile'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { leaveAccountPages } from '../../common/guest/guest-navigation'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import type { Latest, Read } from '../../core/latest'
import { find } from '../../core/registry'
import { type LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { Failure, ignoreFailure } from '../../platform/failure'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { i18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { ThemeChoice } from './theme-choice'

/** In milliseconds. Rows can do without their values for a while; a reader cannot do without the rows. */
const longestSkeleton = 1000

/** Shows how the account is set, leads to what can be changed, and signs the reader out. */
export class SettingsController extends PageController {
  readonly isLoading = signal(true)
  readonly isLoggingOut = signal(false)
  readonly theme = new ThemeChoice()
  private readonly authApi = find(authApi)
  private readonly profileApi = find(userProfileApi)
  private readonly languageApi = find(i18nLanguageApi)
  private readonly storage = find(localStorageService)
  private readonly i18n = find(i18nService)
  /** Doesn't change while the page is open: no row may vanish while the page of a reader who signed out slides away. */
  readonly hasAccount = Boolean(this.storage.accessToken || this.storage.refreshToken)

  private readonly profile = signal<UserProfile | null>(null)
  private readonly account = signal<AuthUser | null>(null)
  private readonly languages = signal(LanguageCatalog({}))
  private readonly profileLoads = this.latest()
  private readonly accountLoads = this.latest()

  constructor() {
    super()
    // Whoever leaves the page of languages at once is here before their choice is saved.
    this.watch(
      () => `${this.i18n.localeRevision.value} ${this.i18n.contentLocaleRevision.value}`,
      () => void this.load('个人资料', this.profileLoads, this.profileApi.profile(), this.takeProfile),
    )
  }

  protected override onReady(): void {
    void this.loadPage()
  }

  readonly displayName = computed(() => this.profile.value?.displayName ?? '')

  readonly accountSummary = computed(() => {
    const account = this.accountLoads.failure.value ? null : this.account.value
    return account?.accountName || account?.email || ''
  })

  /** The language works are read in, then that of the interface; one name when they are the same. */
  readonly languageSummary = computed(() => {
    const [profile, catalog] = [this.profile.value, this.languages.value]
    if (!profile || catalog.options.length === 0) return ''
    const tags = [profile.contentLocale, this.i18n.spokenFor(profile.interfaceLocale)]
    const names = tags.map((tag) => languageNameIn(catalog, tag)).filter((name) => name !== '')
    return [...new Set(names)].join(' / ')
  })

  /** Opens a page where the reader may change what the profile says. */
  openProfilePage = async (route: '/profile/profile-edit' | '/profile/settings/language') => {
    // An older answer would bring back the language that the reader is about to change.
    this.profileLoads.drop()
    await navigator.push(route)
    await this.loadProfile()
  }

  openAccountSecurity = async () => {
    await navigator.push('/profile/settings/account-security')
    await this.loadAccount()
  }

  confirmLogout = async () => {
    const text = textNow(VarnelSettingsPageText)
    const isConfirmed = await VarnelSheet.confirm({
      title: text.logoutConfirmTitle,
      message: text.logoutConfirmMessage,
      confirmLabel: text.logoutTitle,
      cancelLabel: text.cancel,
      danger: true,
    })
    if (isConfirmed) await this.logout()
  }

  private async logout(): Promise<void> {
    if (this.isLoggingOut.peek()) return
    this.isLoggingOut.value = true
    try {
      await signOut(this.authApi, this.storage)
      leaveAccountPages()
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      VarnelToast.show(textNow(LegalText).logoutFailed)
    } finally {
      this.isLoggingOut.value = false
    }
  }

  private async loadPage(): Promise<void> {
    const showRows = () => {
      this.isLoading.value = false
    }
    const patience = setTimeout(showRows, longestSkeleton)
    await Promise.all([
      this.loadProfile(),
      this.loadAccount(),
      this.theme.load(this.latest()),
      this.load('语言目录', this.latest(), this.languageApi.languages(), (languages) => {
        this.languages.value = languages
      }),
    ])
    clearTimeout(patience)
    showRows()
  }

  private loadProfile = () => {
    const { localeRevision } = this.i18n
    const revision = localeRevision.peek()
    return this.load('个人资料', this.profileLoads, this.profileApi.profile(), (profile) => {
      this.takeProfile(profile)
      // An older answer would turn back the language that the reader has just chosen.
      if (revision !== localeRevision.peek()) return
      this.i18n.useAccountLocale(profile.interfaceLocale).catch(ignoreFailure)
    })
  }

  private takeProfile = (profile: UserProfile): void => {
    this.profile.value = profile
  }

  private loadAccount = () =>
    this.load('账号信息', this.accountLoads, this.authApi.me(), (account) => {
      this.account.value = account
    })

  /** A failure only leaves the row without a value. */
  private async load<T>(label: string, loads: Latest, read: Read<T>, take: (value: T) => void): Promise<void> {
    // A page opened from here may have been closed together with this one.
    if (this.isClosed) return
    await loads.show(read, take)
    const failure = loads.failure.peek()
    if (failure) developerLog('SettingsController', `设置页接口失败：${label}`, failure)
  }
}

/**
 * Ends the session on this device at once, and tells the server without waiting for it, in a request that outlives the
 * page. Fails when the device can't forget the credentials.
 */
async function signOut(authApi: AuthApi, storage: LocalStorageService): Promise<void> {
  const { refreshToken } = storage
  storage.clearAuthToken()
  storage.setTelegramExplicitLogout()
  resetAccountScopedSessions()
  if (refreshToken) void authApi.logout(refreshToken).catch(ignoreFailure)
  await storage.flushSecrets()
}

import { computed, signal } from '@preact/signals'
import type { AuthApi } from '../../api/auth/auth-api'
import type { AuthUser } from '../../api/auth/auth-user'
import type { I18nLanguageApi } from '../../api/languages/i18n-language-api'
import { LanguageCatalog } from '../../api/languages/language-catalog'
import type { ReaderPreferencesApi } from '../../api/profile/reader-preferences-api'
import type { UserProfile } from '../../api/profile/user-profile'
import type { UserProfileApi } from '../../api/profile/user-profile-api'
import { leaveAccountPages } from '../../common/guest/guest-navigation'
import type { AppThemeModeService } from '../../common/theme/app-theme-mode-service'
import { developerLog } from '../../core/developer-log'
import type { Latest, Load } from '../../core/latest'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import type { VarnelI18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { signOut } from './sign-out'
import { ThemeChoice } from './theme-choice'

export interface SettingsServices {
  readonly profileApi: UserProfileApi
  readonly preferencesApi: ReaderPreferencesApi
  readonly authApi: AuthApi
  readonly languageApi: I18nLanguageApi
  readonly storage: LocalStorageService
  readonly i18n: VarnelI18nService
  readonly theme: AppThemeModeService
}

/** In milliseconds. Rows can do without their values for a while; a reader cannot do without the rows. */
const longestSkeleton = 1000

/** Shows how the account is set, leads to what can be changed, and signs the reader out. */
export class SettingsController extends PageController {
  readonly isLoading = signal(true)
  readonly isLoggingOut = signal(false)
  /** Settled when the page opens, so that no row goes while a reader who signed out watches the page leave. */
  readonly hasAccount: boolean
  readonly theme: ThemeChoice

  private readonly profile = signal<UserProfile | null>(null)
  private readonly account = signal<AuthUser | null>(null)
  private readonly languages = signal(LanguageCatalog.empty)
  private readonly profileLoads = this.latest()
  private readonly accountLoads = this.latest()

  constructor(private readonly services: SettingsServices) {
    super()
    const { accessToken, refreshToken } = services.storage
    this.hasAccount = Boolean(accessToken || refreshToken)
    this.theme = new ThemeChoice(services.preferencesApi, services.theme)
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
    const tags = [profile.contentLocale, profile.interfaceLocale]
    const names = tags.map((tag) => LanguageCatalog.displayNameOf(catalog, tag)).filter((name) => name !== '')
    return [...new Set(names)].join(' / ')
  })

  /** Opens a page where the reader may change what the profile says. */
  openProfilePage = async (route: string) => {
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
      if (await signOut(this.services.authApi, this.services.storage)) leaveAccountPages()
    } catch (thrown) {
      asFailure(thrown)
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
      this.load('阅读偏好', this.latest(), this.theme.load),
      this.load('语言目录', this.latest(), async ({ isCurrent }) => {
        const languages = await this.services.languageApi.languages()
        if (isCurrent()) this.languages.value = languages
      }),
    ])
    clearTimeout(patience)
    showRows()
  }

  private loadProfile = () =>
    this.load('个人资料', this.profileLoads, async ({ isCurrent }) => {
      const profile = await this.services.profileApi.profile()
      if (!isCurrent()) return
      this.profile.value = profile
      await this.services.i18n.useAccountLocale(profile.interfaceLocale)
    })

  private loadAccount = () =>
    this.load('账号信息', this.accountLoads, async ({ isCurrent }) => {
      const account = await this.services.authApi.me()
      if (isCurrent()) this.account.value = account
    })

  /** What cannot be had only leaves its row without a value. */
  private async load(label: string, loads: Latest, work: (load: Load) => Promise<void>): Promise<void> {
    // A page opened from here may have been closed together with this one.
    if (this.isClosed) return
    await loads.run(work)
    const failure = loads.failure.peek()
    if (failure) developerLog('SettingsController', `设置页接口失败：${label}`, failure)
  }
}

import { computed, signal } from '@preact/signals'
import type { AuthApi } from '../../api/auth/auth-api'
import type { AuthUser } from '../../api/auth/auth-user'
import type { I18nLanguageApi } from '../../api/languages/i18n-language-api'
import { LanguageCatalog } from '../../api/languages/language-catalog'
import { type ReaderPreferencesApi, ReaderThemeMode } from '../../api/profile/reader-preferences-api'
import type { UserProfile } from '../../api/profile/user-profile'
import type { UserProfileApi } from '../../api/profile/user-profile-api'
import { leaveAccountPages } from '../../common/guest/guest-navigation'
import type { AppThemeModeService } from '../../common/theme/app-theme-mode-service'
import { developerLog } from '../../core/developer-log'
import { type Latest, Superseded } from '../../core/latest'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
import { readPackageInfo } from '../../platform/package-info'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import type { VarnelI18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { signOut } from './sign-out'

export interface SettingsServices {
  readonly profileApi: UserProfileApi
  readonly preferencesApi: ReaderPreferencesApi
  readonly authApi: AuthApi
  readonly languageApi: I18nLanguageApi
  readonly storage: LocalStorageService
  readonly i18n: VarnelI18nService
  readonly theme: AppThemeModeService
}

const logName = 'SettingsController'

/** Shows how the account is set, changes the theme in place, and signs the reader out. */
export class SettingsController extends PageController {
  readonly isLoading = signal(true)
  readonly themeMode = signal<ReaderThemeMode>(ReaderThemeMode.system)
  readonly isSavingTheme = signal(false)
  readonly isLoggingOut = signal(false)
  readonly versionLabel = signal('')
  /** Settled when the page opens, so that no row goes while a reader who signed out watches the page leave. */
  readonly hasAccount: boolean

  private readonly profile = signal<UserProfile | null>(null)
  private readonly account = signal<AuthUser | null>(null)
  private readonly languages = signal(LanguageCatalog.empty)
  private readonly profileLoads = this.latest()
  private readonly accountLoads = this.latest()

  constructor(private readonly services: SettingsServices) {
    super()
    const { accessToken, refreshToken } = services.storage
    this.hasAccount = Boolean(accessToken || refreshToken)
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

  /** Shows the choice at once; when the server refuses it, the look goes back to what it was. */
  selectThemeMode = async (mode: ReaderThemeMode) => {
    const { preferencesApi, theme } = this.services
    const [previous, previousLook] = [this.themeMode.peek(), theme.mode.peek()]
    if (this.isSavingTheme.peek() || mode === previous) return
    this.isSavingTheme.value = true
    this.useThemeMode(mode)
    try {
      const { themeMode } = await preferencesApi.updateThemeMode(mode)
      this.useThemeMode(themeMode)
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog(logName, '主题模式回写失败', failure)
      // Whoever is signed in by now keeps the look that is there.
      if (failure instanceof Superseded) return
      this.themeMode.value = previous
      theme.apply(previousLook)
    } finally {
      this.isSavingTheme.value = false
    }
  }

  /** There is no service yet that knows of newer versions. */
  checkForUpdate = () => VarnelToast.show(textNow(VarnelSettingsPageText).versionUnavailable)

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

  private useThemeMode(mode: ReaderThemeMode): void {
    this.themeMode.value = mode
    this.services.theme.apply(mode)
  }

  private async loadPage(): Promise<void> {
    const { preferencesApi, languageApi } = this.services
    await Promise.all([
      this.loadProfile(),
      this.loadAccount(),
      this.load(
        this.latest(),
        '阅读偏好',
        () => preferencesApi.preferences(),
        ({ themeMode }) => this.useThemeMode(themeMode),
      ),
      this.load(
        this.latest(),
        '语言目录',
        () => languageApi.languages(),
        (languages) => {
          this.languages.value = languages
        },
      ),
      this.readVersion(),
    ])
    this.isLoading.value = false
  }

  private loadProfile(): Promise<void> {
    const { profileApi, i18n } = this.services
    return this.load(
      this.profileLoads,
      '个人资料',
      () => profileApi.profile(),
      (profile) => {
        this.profile.value = profile
        return i18n.useAccountLocale(profile.interfaceLocale)
      },
    )
  }

  private loadAccount(): Promise<void> {
    return this.load(
      this.accountLoads,
      '账号信息',
      () => this.services.authApi.me(),
      (account) => {
        this.account.value = account
      },
    )
  }

  /** What cannot be had only leaves its row without a value. */
  private async load<T>(
    loads: Latest,
    label: string,
    request: () => Promise<T>,
    use: (answer: T) => void | Promise<void>,
  ): Promise<void> {
    // A page opened from here may have been closed together with this one.
    if (this.isClosed) return
    await loads.run(async ({ isCurrent }) => {
      const answer = await request()
      if (isCurrent()) await use(answer)
    })
    const failure = loads.failure.peek()
    if (failure) developerLog(logName, `设置页接口失败：${label}`, failure)
  }

  private async readVersion(): Promise<void> {
    const { version, buildNumber } = await readPackageInfo()
    this.versionLabel.value = `${version} (${buildNumber})`
  }
}

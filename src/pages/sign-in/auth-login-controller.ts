import { computed, signal } from '@preact/signals'
import { authApi } from '../../api/auth/auth-api'
import type { AuthToken } from '../../api/auth/auth-token'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { onboardingPreload } from '../../common/scene/film-preload'
import { findSignInProviders, type SignInProvider, signInProviders } from '../../common/sign-in-providers'
import { VerificationCodeSender } from '../../common/verification-code-sender'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { awaitedCode } from '../../core/storage/awaited-code'
import { SecureCredentialStorageException } from '../../core/storage/credential-entry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure, type Failure, ignoreFailure } from '../../platform/failure'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { VarnelProfileEditPageText } from '../../text/groups/account/profile-edit-text'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { FieldFocus } from '../../ui/input/field-focus'
import { AccountAccess, NativeLanguageFailure } from './account-access'
import { AccountEntry, SessionLostFailure } from './account-entry'
import { type AuthCredentialMode, type AuthFieldName, AuthForm, type LoginMode } from './auth-form'
import { SignInAttempt } from './sign-in-attempt'

interface Panel {
  readonly mode: LoginMode
  /** Before that, the panel only shows the ways in. */
  readonly formExpanded: boolean
}

/** The sign-in that is in progress. */
export type Submission = 'account' | SignInProvider

/** What developer and reader are told when a way in fails without a word of the server's. */
const failureTexts = {
  account: { log: '登录或注册提交失败', text: 'networkError' },
  apple: { log: '第三方登录失败', text: 'appleError' },
  google: { log: '第三方登录失败', text: 'googleError' },
} as const

type FailureText = (typeof failureTexts)[Submission]['text']

/** Until the panel is gone, in milliseconds. */
const fadingTime = 300

/** How long a code is waited for, in milliseconds. */
const codeTime = 10 * 60_000

const logName = 'AuthLoginController'

/** Signs readers in, and opens accounts for new ones. */
export class AuthLoginController extends PageController {
  private readonly panels = signal<readonly Panel[]>([{ mode: 'login', formExpanded: false }])
  private readonly error = signal<VarnelInlineError | null>(null)
  private readonly authApi = find(authApi)
  private readonly storage = find(localStorageService)

  readonly panel = computed(() => this.panels.value.at(-1)!)
  readonly atPanelRoot = computed(() => this.panels.value.length === 1)
  readonly form = new AuthForm(computed(() => this.panel.value.mode))
  readonly focus = new FieldFocus<AuthFieldName>()
  readonly submission = signal<Submission | null>(null)
  readonly codes = new VerificationCodeSender(() => `${this.form.mode.value} ${this.form.identifier.value.trim()}`)
  readonly canSendVerificationCode = computed(
    () => this.form.identifierKind.value === 'email' && this.codes.isAllowed.value,
  )
  readonly providers = signal<readonly SignInProvider[]>([])
  /** The reader has just set a new password, and is about to use it. */
  readonly hasNewPassword = signal(false)
  readonly isReady = signal(false)
  /** Whether there is a page below to go back to. */
  readonly canLeave = navigator.pages.length > 1

  private readonly access = new AccountAccess(this.form)
  private readonly entry: AccountEntry

  constructor(redirect: AuthLoginRedirect | null) {
    super()
    this.entry = new AccountEntry(redirect, this.hidePanel)
    this.goOn()
    this.onClose(() => this.codes.stop())
    this.onClose(() => this.storage.writeRecord(awaitedCode, null))
    this.onClose(() => this.storage.onboardingPending || find(onboardingPreload).cancel())
  }

  protected override onReady(): void {
    void this.access.findNativeLanguage()
    void this.loadProviders()
    this.isReady.value = true
  }

  /** Goes back through the panels before it leaves the page. */
  override handleBack(): boolean {
    if (this.atPanelRoot.peek()) return false
    if (!this.isBusy) this.showPanels(this.panels.peek().slice(0, -1))
    return true
  }

  get errorMessage(): string {
    return this.error.value ? VarnelInlineError.value(this.error.value) : ''
  }

  leave = () => void navigator.back()

  /** The page returns the address that now has a new password. */
  openPasswordRecovery = async () => {
    const address = await navigator.push('/login/password-recovery', this.form.entries.identifier)
    if (typeof address !== 'string') return
    this.form.startAnew(address)
    this.error.value = null
    this.hasNewPassword.value = true
    this.focus.moveTo('password')
  }

  expandForm = () => this.openPanel({ mode: this.panel.peek().mode, formExpanded: true })

  selectMode = (mode: LoginMode) => {
    if (!this.isBusy) this.openPanel({ mode, formExpanded: true })
  }

  selectCredentialMode = (mode: AuthCredentialMode) => {
    this.form.selectCredentialMode(mode)
    this.error.value = null
  }

  onIdentifierChanged = () => this.selectCredentialMode(this.form.credentialMode.peek())

  setTermsAccepted = (accepted: boolean) => {
    if (this.submission.peek()) return
    this.form.termsAccepted.value = accepted
    if (accepted) this.error.value = null
  }

  sendVerificationCode = async () => {
    if (!this.canSendVerificationCode.peek()) return
    this.error.value = null
    try {
      await this.codes.send(this.access.requestCode)
      const { identifier } = this.form.entries
      const entered = { mode: this.panel.peek().mode, identifier, displayName: this.form.displayName.peek() }
      this.storage.writeRecord(awaitedCode, { ...entered, until: Date.now() + codeTime })
      this.focus.moveTo('code')
    } catch (thrown) {
      this.error.value = this.explain(asFailure(thrown), '发送验证码失败', 'networkError')
    }
  }

  submit = async () => {
    if (this.submission.peek()) return
    this.hasNewPassword.value = false
    const fault = this.form.findFault()
    this.error.value = fault?.message ?? null
    if (fault?.field) this.focus.moveTo(fault.field)
    if (!fault) await this.signIn('account', this.form.isRegistration ? this.access.register : this.access.login)
  }

  signInWith = async (provider: SignInProvider) => {
    if (this.submission.peek()) return
    if (this.form.isRegistration && !this.form.termsAccepted.peek()) {
      this.error.value = () => textNow(LegalText).agreementRequired
      return
    }
    await this.signIn(provider, (attempt) => this.access.loginWith(provider, attempt))
  }

  /** Runs one sign-in at a time, from the tap to the page that follows. */
  private async signIn(
    submission: Submission,
    askServer: (attempt: SignInAttempt) => Promise<AuthToken | null>,
  ): Promise<void> {
    const attempt = new SignInAttempt(this, this.storage)
    this.submission.value = submission
    this.error.value = null
    try {
      const token = await askServer(attempt)
      if (!token || !attempt.isCurrent) return
      this.storage.writeRecord(awaitedCode, null)
      await this.entry.enter(token, attempt)
    } catch (thrown) {
      const { log, text } = failureTexts[submission]
      const error = this.explain(asFailure(thrown), log, text)
      // When somebody has signed in meanwhile, the error of this attempt would only confuse.
      if (attempt.isCurrent || !this.storage.hasStoredSession) this.error.value = error
    } finally {
      this.submission.value = null
    }
  }

  /** Where somebody was who left for a code. */
  private goOn(): void {
    const awaited = this.storage.readRecord(awaitedCode)
    if (!awaited) return
    this.openPanel({ mode: awaited.mode, formExpanded: true })
    this.form.identifier.value = awaited.identifier
    this.form.displayName.value = awaited.displayName
    this.form.selectCredentialMode('verificationCode')
  }

  private async loadProviders(): Promise<void> {
    try {
      const providers = await findSignInProviders(this.authApi)
      this.providers.value = providers
      // When this fails, the tap tries again and tells the reader.
      for (const provider of providers) void signInProviders[provider].prepare?.().catch(ignoreFailure)
    } catch (thrown) {
      developerLog(logName, 'oauth_providers_fetch_failed', asFailure(thrown))
    }
  }

  private hidePanel = async (): Promise<void> => {
    this.isReady.value = false
    await new Promise((resolve) => setTimeout(resolve, fadingTime))
  }

  private openPanel(panel: Panel): void {
    const { mode, formExpanded } = this.panel.peek()
    if (mode === panel.mode && formExpanded === panel.formExpanded) return
    this.showPanels([...this.panels.peek(), panel])
  }

  private showPanels(panels: readonly Panel[]): void {
    // A code for signing in doesn't serve to register, nor the other way round.
    if (panels.at(-1)!.mode !== this.panel.peek().mode) this.form.code.value = ''
    this.panels.value = panels
    this.error.value = null
  }

  private get isBusy(): boolean {
    return this.submission.peek() !== null || this.codes.isSending.peek()
  }

  /** What the reader is told. Failures carry no credentials, so they may be logged. */
  private explain(failure: Failure, log: string, text: FailureText): VarnelInlineError {
    if (failure instanceof SessionLostFailure) return () => textNow(VarnelErrorText).requestFailed
    if (failure instanceof SecureCredentialStorageException) return () => textNow(LegalText).storageFull
    if (failure instanceof NativeLanguageFailure) return () => textNow(VarnelProfileEditPageText).languagesLoadFailed
    // The server rejected the provider's token: the reader has typed nothing wrong.
    const isUntrusted = text !== 'networkError' && failure instanceof BackendApiError && failure.httpStatus === 401
    if (failure instanceof BackendApiError && !isUntrusted) return failure.message
    developerLog(logName, log, failure)
    return () => textNow(VarnelLoginPageText)[text]
  }
}

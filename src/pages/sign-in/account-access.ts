import { type AgeBandAnswer, AgeBandStatus } from '../../api/auth/age-band'
import { authApi } from '../../api/auth/auth-api'
import type { RegisterRequest } from '../../api/auth/auth-requests'
import type { AuthToken } from '../../api/auth/auth-token'
import { i18nLanguageApi, isLanguage } from '../../api/languages/i18n-language-api'
import { AgeBandSheet } from '../../common/age-band/age-band-sheet'
import { leaveAccountPages } from '../../common/guest/guest-navigation'
import { onboardingPreload } from '../../common/scene/film-preload'
import { type SignInProvider, signInProviders } from '../../common/sign-in-providers'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { BackendApiError } from '../../net/backend-api-error'
import { sendOnce } from '../../net/sent'
import { Failure, ignoreFailure } from '../../platform/failure'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { i18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { type AuthForm, submittedIdentifierOf } from './auth-form'
import type { SignInAttempt } from './sign-in-attempt'

/** A new account cannot say which language its reader speaks. */
export class NativeLanguageFailure extends Failure {}

interface NewAccountConsent {
  readonly termsAccepted: true
  readonly ageBand: AgeBandAnswer
}

/**
 * Asks the server to let the reader in, with what the form says. Each way in gives the session's tokens, or null when the
 * reader thought better of it.
 */
export class AccountAccess {
  private readonly authApi = find(authApi)
  private readonly i18n = find(i18nService)
  private nativeLanguage: Promise<string | null> | null = null
  /** What was agreed to for the address that registers: after a wrong code nobody is asked again. */
  private agreed: { readonly address: string; readonly consent: NewAccountConsent } | null = null
  /** Address and password of the last registration whose outcome nobody knows. */
  private lostRegistration = ''

  constructor(private readonly form: AuthForm) {}

  requestCode = () =>
    this.authApi.requestVerificationCode(this.form.entries.identifier, this.locale, this.form.mode.peek())

  login = async (attempt: SignInAttempt): Promise<AuthToken | null> => {
    const { identifier: typed, password, code: verificationCode } = this.form.entries
    const identifier = submittedIdentifierOf(typed)
    if (this.form.needsPassword.peek()) return this.authApi.login({ identifier, password })
    const nativeLocale = (await this.findNativeLanguage()) ?? undefined
    const request = { identifier, verificationCode, defaultLocale: this.locale, nativeLocale }
    return this.orAsNewAccount(
      attempt,
      (consent) => this.authApi.login({ ...request, ...consent }),
      () => confirmNewAccount(identifier),
    )
  }

  register = async (attempt: SignInAttempt): Promise<AuthToken | null> => {
    const { identifier: email, password, code: verificationCode } = this.form.entries
    const nativeLocale = await this.findNativeLanguage()
    if (!nativeLocale) throw new NativeLanguageFailure('No language of the server matches')
    if (!attempt.isCurrent) return null
    if (this.agreed?.address !== email) {
      const consent = await this.askForConsent(attempt)
      this.agreed = consent && { address: email, consent }
    }
    if (!this.agreed) return null
    const displayName = this.form.displayName.peek()
    const account = { email, password, verificationCode, displayName, defaultLocale: this.locale, nativeLocale }
    return { ...(await this.openAccount({ ...account, ...this.agreed.consent }, attempt)), accountCreated: true }
  }

  loginWith = async (provider: SignInProvider, attempt: SignInAttempt): Promise<AuthToken | null> => {
    const proof = await signInProviders[provider].vouch()
    if (!proof || !attempt.isCurrent) return null
    const request = { provider, ...proof, locale: this.locale }
    return this.orAsNewAccount(attempt, (consent) => this.authApi.oauthLogin({ ...request, ...consent }))
  }

  /**
   * The language that a new account gives as its reader's own: that of the interface, as the server names it. Null when
   * it could not be found out; the next call tries again.
   */
  async findNativeLanguage(): Promise<string | null> {
    this.nativeLanguage ??= this.loadNativeLanguage()
    const found = await this.nativeLanguage
    if (found === null) this.nativeLanguage = null
    return found
  }

  private async loadNativeLanguage(): Promise<string | null> {
    const catalog = await find(i18nLanguageApi).languages().ask().catch(ignoreFailure)
    const own = catalog?.options.find((option) => option.cultureSupported && isLanguage(option, this.locale))
    return own ? own.localeTag : null
  }

  /** Somebody the server does not know is asked to agree to a new account first. */
  private async orAsNewAccount(
    attempt: SignInAttempt,
    send: (consent?: NewAccountConsent) => Promise<AuthToken>,
    confirm: () => Promise<unknown> = async () => true,
  ): Promise<AuthToken | null> {
    try {
      return await send()
    } catch (thrown) {
      const isUnknown = thrown instanceof BackendApiError && thrown.code === 'terms_acceptance_required'
      if (!isUnknown || !attempt.isCurrent) throw thrown
      if (!(await confirm()) || !attempt.isCurrent) return null
      const consent = await this.askForConsent(attempt)
      return consent && { ...(await send(consent)), accountCreated: true }
    }
  }

  /** Asks for what a new account takes; null when the reader put it off or is too young, and then reads on as a guest. */
  private async askForConsent(attempt: SignInAttempt): Promise<NewAccountConsent | null> {
    find(onboardingPreload).start()
    navigator.prepare('/onboarding')
    const termsRequired = !this.form.termsAccepted.peek()
    const ageBand = await AgeBandSheet.show({ mode: 'create', termsRequired, guestAvailable: true })
    if (!ageBand || !attempt.isCurrent) return null
    if (ageBand.status !== AgeBandStatus.under16) return { termsAccepted: true, ageBand }
    leaveAccountPages()
    return null
  }

  /**
   * When the answer to a registration was lost, the account may exist all the same, and its code is used up; the next try
   * then signs in.
   */
  private async openAccount(request: RegisterRequest, attempt: SignInAttempt): Promise<AuthToken> {
    const { email: identifier, password } = request
    const credentials = JSON.stringify([identifier, password])
    const opened = await sendOnce(() => this.authApi.register(request))
    if (opened.end === 'done') return opened.answer
    if (opened.end === 'unknown') this.lostRegistration = credentials
    const mayExist = this.lostRegistration === credentials && tellsOfAccount(opened.failure)
    if (!mayExist || !attempt.isCurrent) throw opened.failure
    const signedIn = await sendOnce(() => this.authApi.login({ identifier, password }), true)
    // Without an answer the next try asks again.
    if (signedIn.end === 'unknown') throw signedIn.failure
    this.lostRegistration = ''
    if (signedIn.end === 'done') return signedIn.answer
    throw opened.failure
  }

  private get locale(): string {
    return this.i18n.localeTag.peek()
  }
}

/** Who meant to sign in may have an account under another address. */
function confirmNewAccount(address: string): Promise<unknown> {
  const text = textNow(VarnelLoginPageText)
  return VarnelSheet.confirm({
    title: text.newAccountTitle,
    message: text.newAccountMessage({ address }),
    confirmLabel: text.registerAction,
    cancelLabel: textNow(LegalText).cancel,
  })
}

/** Whether the refusal is what a repeated registration gets. */
const tellsOfAccount = (failure: Failure) =>
  failure instanceof BackendApiError &&
  (failure.code === 'invalid_verification_code' ||
    failure.messageKey === 'errors.invalid_verification_code' ||
    failure.params.reason_code === 'account_identifier_already_registered')

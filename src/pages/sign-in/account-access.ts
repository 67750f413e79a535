import type { AuthApi } from '../../api/auth/auth-api'
import type { AuthToken } from '../../api/auth/auth-token'
import { BackendApiError } from '../../net/backend-api-error'
import { Failure } from '../../platform/failure'
import type { VarnelI18nService } from '../../text/i18n-service'
import type { AuthForm } from './auth-form'
import { submittedIdentifierOf } from './auth-identifier'
import type { NativeLanguage } from './native-language'
import { askForConsent, type NewAccountConsent } from './new-account-consent'
import { Registration } from './registration'
import type { SignInAttempt } from './sign-in-attempt'
import { type SignInProvider, signInProviders } from './sign-in-providers'

/** A new account cannot say which language its reader speaks. */
export class NativeLanguageFailure extends Failure {}

/** Asks the server to let the reader in, with what the form says. Answers null when the reader thought better of it. */
export class AccountAccess {
  private readonly registration: Registration

  constructor(
    private readonly authApi: AuthApi,
    private readonly i18n: VarnelI18nService,
    private readonly nativeLanguage: NativeLanguage,
    private readonly form: AuthForm,
  ) {
    this.registration = new Registration(authApi)
  }

  requestCode = () =>
    this.authApi.requestVerificationCode(this.form.entries.identifier, this.locale, this.form.mode.peek())

  login = async (attempt: SignInAttempt): Promise<AuthToken | null> => {
    const { identifier: typed, password, code: verificationCode } = this.form.entries
    const identifier = submittedIdentifierOf(typed)
    if (this.form.needsPassword.peek()) return this.authApi.login({ identifier, password })
    const nativeLocale = (await this.nativeLanguage.find()) ?? undefined
    const request = { identifier, verificationCode, defaultLocale: this.locale, nativeLocale }
    return this.orAsNewAccount(attempt, (consent) => this.authApi.login({ ...request, ...consent }))
  }

  register = async (attempt: SignInAttempt): Promise<AuthToken | null> => {
    const { identifier: email, password, code: verificationCode } = this.form.entries
    const nativeLocale = await this.nativeLanguage.find()
    if (!nativeLocale) throw new NativeLanguageFailure('No language of the server matches')
    const consent = attempt.isCurrent && (await askForConsent(attempt, this.form.termsAccepted.peek()))
    if (!consent) return null
    const displayName = this.form.displayName.peek()
    const account = { email, password, verificationCode, displayName, defaultLocale: this.locale, nativeLocale }
    const token = await this.registration.register({ ...account, ...consent }, attempt)
    return { ...token, accountCreated: true }
  }

  loginWith = async (provider: SignInProvider, attempt: SignInAttempt): Promise<AuthToken | null> => {
    const proof = await signInProviders[provider].vouch()
    if (!proof || !attempt.isCurrent) return null
    const request = { provider, ...proof, locale: this.locale }
    return this.orAsNewAccount(attempt, (consent) => this.authApi.oauthLogin({ ...request, ...consent }))
  }

  /** Somebody the server does not know is asked to agree to a new account first. */
  private async orAsNewAccount(
    attempt: SignInAttempt,
    send: (consent?: NewAccountConsent) => Promise<AuthToken>,
  ): Promise<AuthToken | null> {
    try {
      return await send()
    } catch (thrown) {
      const isUnknown = thrown instanceof BackendApiError && thrown.code === 'terms_acceptance_required'
      if (!isUnknown || !attempt.isCurrent) throw thrown
      const consent = await askForConsent(attempt, this.form.termsAccepted.peek())
      return consent && { ...(await send(consent)), accountCreated: true }
    }
  }

  private get locale(): string {
    return this.i18n.localeTag.peek()
  }
}

import { jsonTrimmed } from '../../core/json'
import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes, requireList } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, decodePayload, invalidResponse, isErrorEnvelope } from '../../net/backend-api-error'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { HttpError } from '../../net/http-failures'
import { httpUtil } from '../../net/http-util'
import { AgeBandAnswer } from './age-band-answer'
import {
  AgeBandUpdateResult,
  AuthPasswordChangeResult,
  AuthPasswordResetDelivery,
  AuthVerificationCodeDelivery,
} from './auth-answers'
import { AuthIdentityBinding } from './auth-identity-binding'
import { AuthOAuthProvider } from './auth-oauth-provider'
import {
  type BindIdentityRequest,
  type ChangePasswordRequest,
  type DeleteAccountRequest,
  LoginRequest,
  OAuthLoginRequest,
  providerCredential,
  RegisterRequest,
} from './auth-requests'
import { AuthSession } from './auth-session'
import { AuthToken } from './auth-token'
import { AuthUser } from './auth-user'

/** What a code sent by e-mail is good for. */
export type VerificationPurpose = 'login' | 'register' | 'change_password' | 'bind_identity'

const signedInPurposes: readonly VerificationPurpose[] = ['change_password', 'bind_identity']

const readToken = (data: unknown) => AuthToken.fromJson(asMap(data))

/** The account area: who is signed in, how one comes to be, and what protects the account. */
export class AuthApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'invalid_credentials',
    'invalid_refresh_token',
    'invalid_reset_token',
    'invalid_value',
    'conflict',
    'invalid_verification_code',
    'verification_code_required',
    'verification_channel_disabled',
    'verification_delivery_failed',
    'verification_code_too_frequent',
    'password_or_verification_code_required',
    'current_password_or_verification_code_required',
    'no_active_credential',
    'session_inactive',
    'reauthentication_required',
    'registration_disabled',
    'terms_acceptance_required',
    'account_age_restricted',
    'age_band_below_minimum',
    'guardian_consent_required',
    'age_band_change_requires_support',
  ])

  /** A careless answer repeats what was sent, here passwords and codes, and failures are logged. */
  protected override readError({ data, message, status }: HttpError): BackendApiError {
    const error = super.readError(new HttpError(status, message, isErrorEnvelope(decodePayload(data)) ? data : null))
    return new BackendApiError({ ...error, message: error.message, payload: null })
  }

  /** With a code, an unknown address becomes a new account once terms and age are given. */
  login(request: LoginRequest): Promise<AuthToken> {
    return this.request((http) => http.publicPost('/api/v1/auth/login', LoginRequest.toJson(request)), readToken)
  }

  register(request: RegisterRequest): Promise<AuthToken> {
    return this.request((http) => http.publicPost('/api/v1/auth/register', RegisterRequest.toJson(request)), readToken)
  }

  oauthLogin(request: OAuthLoginRequest): Promise<AuthToken> {
    return this.request(
      (http) =>
        http.publicPost(apiPath`/api/v1/auth/oauth/${request.provider}/login`, OAuthLoginRequest.toJson(request)),
      readToken,
    )
  }

  oauthProviders(): Promise<readonly AuthOAuthProvider[]> {
    return this.request(
      (http) => http.publicGet('/api/v1/auth/oauth/providers'),
      (data) => requireList(asMap(data).items, AuthOAuthProvider.fromJson),
    )
  }

  /** Trades a refresh token, which serves once, for new ones. */
  refresh(refreshToken: string, isCurrent: () => boolean): Promise<AuthToken> {
    const options = { authMode: HttpAuthMode.none, data: { refresh_token: refreshToken }, isCurrent }
    return this.request((http) => http.post('/api/v1/auth/refresh', options), readToken, { isCurrent })
  }

  /** That the session has ended already is no news for who signs out, so nobody is told of it. */
  async logout(refreshToken: string): Promise<void> {
    const data = { refresh_token: refreshToken }
    await this.http.post('/api/v1/auth/logout', { authMode: HttpAuthMode.none, data, keepalive: true })
  }

  me = () => this.read('/api/v1/auth/me', AuthUser.fromJson)

  /** Has a code sent by e-mail. */
  requestVerificationCode(
    identifier: string,
    locale: string,
    purpose: VerificationPurpose,
  ): Promise<AuthVerificationCodeDelivery> {
    const authMode = signedInPurposes.includes(purpose) ? HttpAuthMode.requiredToken : HttpAuthMode.none
    const data = { identifier, channel: 'email', purpose, locale: locale || undefined }
    return this.request(
      (http) => http.post('/api/v1/auth/verification-codes', { authMode, data }),
      (answer) => AuthVerificationCodeDelivery.fromJson(asMap(answer)),
    )
  }

  requestPasswordReset(identifier: string, locale: string): Promise<AuthPasswordResetDelivery> {
    const body = { identifier, verification_channel: 'email', locale: locale || undefined }
    return this.request(
      (http) => http.publicPost('/api/v1/auth/password-reset/request', body),
      (data) => AuthPasswordResetDelivery.fromJson(asMap(data)),
    )
  }

  async confirmPasswordReset(identifier: string, newPassword: string, channel: string, code: string): Promise<void> {
    const body = { identifier, verification_channel: channel, verification_code: code, new_password: newPassword }
    await this.request((http) => http.publicPost('/api/v1/auth/password-reset/confirm', body), asMap)
  }

  /** The devices on which the account is signed in. */
  sessions(): Promise<readonly AuthSession[]> {
    return this.request(
      (http) => http.get('/api/v1/auth/sessions'),
      (data) => requireList(asMap(data).items, AuthSession.fromJson),
    )
  }

  revokeSession(sessionId: string): Promise<void> {
    return this.request(
      (http) => http.post(apiPath`/api/v1/auth/sessions/${sessionId}/revoke`),
      () => {},
    )
  }

  revokeOtherSessions(): Promise<void> {
    return this.request(
      (http) => http.post('/api/v1/auth/sessions/revoke-others'),
      () => {},
    )
  }

  identityBindings(): Promise<readonly AuthIdentityBinding[]> {
    return this.request(
      (http) => http.get('/api/v1/auth/identity-bindings'),
      (data) => requireList(asMap(data).items, AuthIdentityBinding.fromJson),
    )
  }

  /** Adds an e-mail address, proven by a code, to the account. */
  bindIdentity(request: BindIdentityRequest): Promise<AuthIdentityBinding> {
    const data = {
      identity_type: 'email',
      identifier: request.email,
      verification_channel: 'email',
      verification_code: request.verificationCode,
      current_password: request.currentPassword || undefined,
      ...providerCredential(request),
    }
    return this.requestSecondaryAuth(
      (http) => http.post('/api/v1/auth/identity-bindings', { data, treat401AsSessionExpired: false }),
      (answer) => AuthIdentityBinding.fromJson(asMap(answer)),
    )
  }

  unlinkIdentity(identityId: string, currentPassword: string): Promise<void> {
    const data = { current_password: currentPassword || undefined }
    return this.requestSecondaryAuth(
      (http) =>
        http.delete(apiPath`/api/v1/auth/identity-bindings/${identityId}`, { data, treat401AsSessionExpired: false }),
      () => {},
    )
  }

  changePassword(request: ChangePasswordRequest): Promise<AuthPasswordChangeResult> {
    const data = {
      identifier: request.identifier,
      current_password: request.currentPassword || undefined,
      new_password: request.newPassword,
      verification_code: request.verificationCode || undefined,
      verification_channel: request.verificationChannel || undefined,
    }
    return this.request(
      (http) => http.post('/api/v1/auth/password/change', { data }),
      (answer) => AuthPasswordChangeResult.fromJson(asMap(answer)),
    )
  }

  deleteAccount(request: DeleteAccountRequest): Promise<void> {
    const isProvenElsewhere = request.googleIdToken || request.appleCredential
    const data = {
      current_password: isProvenElsewhere ? undefined : (request.currentPassword ?? ''),
      ...providerCredential(request),
      confirmation: request.confirmation,
    }
    return this.requestSecondaryAuth(
      (http) => http.delete('/api/v1/auth/account', { data, treat401AsSessionExpired: false }),
      (answer) => {
        if (jsonTrimmed(asMap(answer), 'status') !== 'deleted') throw invalidResponse()
      },
    )
  }

  updateAgeBand(answer: AgeBandAnswer): Promise<AgeBandUpdateResult> {
    return this.request(
      (http) => http.put('/api/v1/auth/age-band', { data: AgeBandAnswer.toJson(answer) }),
      (data) => AgeBandUpdateResult.fromJson(asMap(data)),
    )
  }
}

export const authApi = service('AuthApi', () => new AuthApi(find(httpUtil)))

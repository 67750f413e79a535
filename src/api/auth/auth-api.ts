/*
 * Sends the requests of the account area and turns the answers into typed values. Most methods
 * build a body in the server's field names and pass it, with the model that reads the answer, to
 * the helpers inherited from ApiClient. Calls made before there is a session say so through their
 * auth mode; the others leave it at the default. Adding or removing an identity and deleting the
 * account go through requestSecondaryAuth, since a 401 there need not mean that the session is
 * over. Errors read by readError lose their payload before a caller sees them.
 */
import { type Json, jsonTrimmed } from '../../core/json'
import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes, requireList } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, decodePayload, invalidResponse, isErrorEnvelope } from '../../net/backend-api-error'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { HttpError } from '../../net/http-failures'
import { httpUtil } from '../../net/http-util'
import { ignoreFailure } from '../../platform/failure'
import { type AgeBandAnswer, AgeBandUpdateResult, ageBandFields } from './age-band'
import {
  type BindIdentityRequest,
  type ChangePasswordRequest,
  type DeleteAccountRequest,
  LoginRequest,
  OAuthLoginRequest,
  providerCredential,
  RegisterRequest,
} from './auth-requests'
import { AuthToken } from './auth-token'
import {
  AuthIdentityBinding,
  AuthOAuthProvider,
  AuthPasswordChangeResult,
  AuthPasswordResetDelivery,
  AuthSession,
  AuthUser,
  AuthVerificationCodeDelivery,
} from './auth-user'

/** What a code sent by e-mail is good for. */
export type VerificationPurpose = 'login' | 'register' | 'change_password' | 'bind_identity'

/**
 * Codes for these purposes are asked for with the reader's token, all others without one.
 */
const signedInPurposes: readonly VerificationPurpose[] = ['change_password', 'bind_identity']

/** The second for an account that has none yet. */
const wrongPassword: readonly string[] = ['invalid_credentials', 'no_active_credential']

const readToken = (data: unknown) => AuthToken(asMap(data))

/**
 * Options for calls that need no session. They are spread into a new object when a body is added,
 * so this shared one stays unchanged.
 */
const guest = { authMode: HttpAuthMode.none }

/** The account area: who is signed in, how one comes to be, and what protects the account. */
export class AuthApi extends ApiClient {
  /**
   * This replaces the set of the base class, so the base codes have to be spread in again.
   */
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

  /** Some error answers repeat what was sent, here passwords and codes. Failures are logged, so none of it may stay. */
  protected override readError({ data, message, status }: HttpError): BackendApiError {
    // Data that is not a proper error envelope is withheld even from the base class, so nothing
    // from it can end up in the message.
    const error = super.readError(new HttpError(status, message, isErrorEnvelope(decodePayload(data)) ? data : null))
    // The message is named on its own because a spread copies only enumerable properties, and the
    // message of an Error is not one.
    return new BackendApiError({ ...error, message: error.message, payload: null })
  }

  /** With a code, an unknown address becomes a new account once terms and age are given. */
  login(request: LoginRequest): Promise<AuthToken> {
    return this.write('POST', '/api/v1/auth/login', AuthToken, { ...guest, data: LoginRequest.toJson(request) })
  }

  /** Tries a password, without staying signed in: after a change whose answer was lost, nothing else can tell. */
  async isPassword(identifier: string, password: string): Promise<boolean> {
    try {
      // This is a real sign-in and opens a session, which the next line ends again.
      const { refreshToken } = await this.login({ identifier, password })
      // Not awaited: the password is already known to be right, and a failed sign-out must not
      // change that answer.
      void this.logout(refreshToken).catch(ignoreFailure)
      return true
    } catch (thrown) {
      // Only these two codes say that the password is wrong. Any other failure, such as a lost
      // connection, leaves the question open and is thrown on.
      if (thrown instanceof BackendApiError && wrongPassword.includes(thrown.code)) return false
      throw thrown
    }
  }

  register(request: RegisterRequest): Promise<AuthToken> {
    return this.write('POST', '/api/v1/auth/register', AuthToken, { ...guest, data: RegisterRequest.toJson(request) })
  }

  oauthLogin(request: OAuthLoginRequest): Promise<AuthToken> {
    const path = apiPath`/api/v1/auth/oauth/${request.provider}/login`
    return this.write('POST', path, AuthToken, { ...guest, data: OAuthLoginRequest.toJson(request) })
  }

  oauthProviders = () => this.read('/api/v1/auth/oauth/providers', itemsOf(AuthOAuthProvider), guest)

  /** Trades a refresh token, which serves once, for new ones. */
  refresh(refreshToken: string, isCurrent: () => boolean): Promise<AuthToken> {
    // The caller's isCurrent goes to the HTTP call and to the request around it, so both can ask
    // whether the new tokens are still wanted.
    const options = { authMode: HttpAuthMode.none, data: { refresh_token: refreshToken }, isCurrent, lasting: true }
    return this.request((http) => http.post('/api/v1/auth/refresh', options), readToken, { isCurrent })
  }

  /** Reports no expired session: the reader is signing out anyway. */
  async logout(refreshToken: string): Promise<void> {
    const data = { refresh_token: refreshToken }
    // Calls the HTTP client directly instead of the inherited helpers that the other methods use.
    await this.http.post('/api/v1/auth/logout', { authMode: HttpAuthMode.none, data, keepalive: true, lasting: true })
  }

  me = () => this.read('/api/v1/auth/me', AuthUser)

  /** Has a code sent by e-mail. */
  requestVerificationCode(
    identifier: string,
    locale: string,
    purpose: VerificationPurpose,
  ): Promise<AuthVerificationCodeDelivery> {
    // For example, "bind_identity" requires a token, so a guest gets a 401 without a request being
    // sent, while "login" goes out without one.
    const authMode = signedInPurposes.includes(purpose) ? HttpAuthMode.requiredToken : HttpAuthMode.none
    // An empty locale becomes undefined, which JSON leaves out.
    const data = { identifier, channel: 'email', purpose, locale: locale || undefined }
    return this.write('POST', '/api/v1/auth/verification-codes', AuthVerificationCodeDelivery, { authMode, data })
  }

  requestPasswordReset(identifier: string, locale: string): Promise<AuthPasswordResetDelivery> {
    // The channel is called verification_channel here, but plain channel when a code is requested
    // above.
    const data = { identifier, verification_channel: 'email', locale: locale || undefined }
    return this.write('POST', '/api/v1/auth/password-reset/request', AuthPasswordResetDelivery, { ...guest, data })
  }

  async confirmPasswordReset(identifier: string, newPassword: string, channel: string, code: string): Promise<void> {
    // The channel should be the one that requestPasswordReset returned, since the code went out
    // over it.
    const data = { identifier, verification_channel: channel, verification_code: code, new_password: newPassword }
    await this.write('POST', '/api/v1/auth/password-reset/confirm', asMap, { ...guest, data })
  }

  /** The devices on which the account is signed in. */
  sessions = () => this.read('/api/v1/auth/sessions', itemsOf(AuthSession))

  revokeSession = (sessionId: string): Promise<void> =>
    this.write('POST', apiPath`/api/v1/auth/sessions/${sessionId}/revoke`)

  revokeOtherSessions = (): Promise<void> => this.write('POST', '/api/v1/auth/sessions/revoke-others')

  identityBindings = () => this.read('/api/v1/auth/identity-bindings', itemsOf(AuthIdentityBinding))

  /** Adds an e-mail address, proven by a code, to the account. */
  bindIdentity(request: BindIdentityRequest): Promise<AuthIdentityBinding> {
    // A password and a provider's credential may both be sent here, unlike in deleteAccount, where
    // the credential displaces the password.
    const data = {
      identity_type: 'email',
      identifier: request.email,
      verification_channel: 'email',
      verification_code: request.verificationCode,
      current_password: request.currentPassword || undefined,
      ...providerCredential(request),
    }
    // A wrong password can be answered with 401. Treated as an expired session, a typing mistake
    // would sign the reader out.
    return this.requestSecondaryAuth(
      (http) => http.post('/api/v1/auth/identity-bindings', { data, treat401AsSessionExpired: false }),
      (answer) => AuthIdentityBinding(asMap(answer)),
    )
  }

  unlinkIdentity(identityId: string, currentPassword: string): Promise<void> {
    const data = { current_password: currentPassword || undefined }
    // Nothing in the answer is read: a request that does not fail counts as done.
    return this.requestSecondaryAuth(
      (http) =>
        http.delete(apiPath`/api/v1/auth/identity-bindings/${identityId}`, { data, treat401AsSessionExpired: false }),
      () => {},
    )
  }

  changePassword(request: ChangePasswordRequest): Promise<AuthPasswordChangeResult> {
    // Password and code are both optional proofs. An empty one is left out, so the server sees
    // only what the reader gave.
    const data = {
      identifier: request.identifier,
      current_password: request.currentPassword || undefined,
      new_password: request.newPassword,
      verification_code: request.verificationCode || undefined,
      verification_channel: request.verificationChannel || undefined,
    }
    return this.write('POST', '/api/v1/auth/password/change', AuthPasswordChangeResult, { data })
  }

  deleteAccount(request: DeleteAccountRequest): Promise<void> {
    // With a Google token or an Apple credential the password is left out, even if given. With
    // neither it is sent in any case, as an empty text when missing, so that the server can refuse
    // it.
    const isProvenElsewhere = request.googleIdToken || request.appleCredential
    const data = {
      current_password: isProvenElsewhere ? undefined : (request.currentPassword ?? ''),
      ...providerCredential(request),
      confirmation: request.confirmation,
    }
    return this.requestSecondaryAuth(
      (http) => http.delete('/api/v1/auth/account', { data, treat401AsSessionExpired: false }),
      (answer) => {
        // A successful HTTP status is not enough: callers may take the account for gone once this
        // resolves, so the body has to say exactly "deleted".
        if (jsonTrimmed(asMap(answer), 'status') !== 'deleted') throw invalidResponse()
      },
    )
  }

  updateAgeBand(answer: AgeBandAnswer): Promise<AgeBandUpdateResult> {
    return this.write('PUT', '/api/v1/auth/age-band', AgeBandUpdateResult, { data: ageBandFields(answer) })
  }
}

/**
 * Makes a reader for answers that wrap their list in an items field. It stands below the class
 * that uses it, which works because it is called only when a method runs, after the module has
 * loaded.
 */
const itemsOf =
  <T>(item: (map: Json) => T) =>
  (map: Json): readonly T[] =>
    requireList(map.items, item)

/**
 * The HTTP client is looked up inside the factory, not while this module is being imported.
 */
export const authApi = service('AuthApi', () => new AuthApi(find(httpUtil)))

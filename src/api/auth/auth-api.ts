import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes } from '../../net/api-client'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { httpUtil } from '../../net/http-util'
import { AuthToken } from './auth-token'

/** The account area: who is signed in, and how one comes to be. */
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

  /** Trades a refresh token, which serves once, for new ones. */
  refresh(refreshToken: string, isCurrent: () => boolean): Promise<AuthToken> {
    const options = { authMode: HttpAuthMode.none, data: { refresh_token: refreshToken }, isCurrent }
    return this.request(
      (http) => http.post('/api/v1/auth/refresh', options),
      (data) => AuthToken.fromJson(asMap(data)),
      { isCurrent },
    )
  }
}

export const authApi = service('AuthApi', () => new AuthApi(find(httpUtil)))

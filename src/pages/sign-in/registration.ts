import type { AuthApi } from '../../api/auth/auth-api'
import type { RegisterRequest } from '../../api/auth/auth-requests'
import type { AuthToken } from '../../api/auth/auth-token'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure, type Failure } from '../../platform/failure'
import type { SignInAttempt } from './sign-in-attempt'

/**
 * Opens accounts. When the answer to a registration was lost, the account may exist all the same, and its code is used
 * up; the next try then signs in.
 */
export class Registration {
  /** Address and password of the last try whose outcome nobody knows. */
  private lost = ''

  constructor(private readonly authApi: AuthApi) {}

  async register(request: RegisterRequest, attempt: SignInAttempt): Promise<AuthToken> {
    const { email, password } = request
    const credentials = JSON.stringify([email, password])
    try {
      return await this.authApi.register(request)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (hasUnknownOutcome(failure)) this.lost = credentials
      else if (this.lost === credentials && tellsOfAccount(failure) && attempt.isCurrent) {
        this.lost = ''
        return this.signInInstead(email, password, failure)
      }
      throw failure
    }
  }

  private async signInInstead(identifier: string, password: string, refusal: Failure): Promise<AuthToken> {
    try {
      return await this.authApi.login({ identifier, password })
    } catch (thrown) {
      asFailure(thrown)
      throw refusal
    }
  }
}

const hasUnknownOutcome = (failure: Failure) =>
  !(failure instanceof BackendApiError) || !failure.httpStatus || failure.httpStatus >= 500

/** Whether the refusal is what a repeated registration gets. */
const tellsOfAccount = (failure: Failure) =>
  failure instanceof BackendApiError &&
  (failure.code === 'invalid_verification_code' ||
    failure.messageKey === 'errors.invalid_verification_code' ||
    failure.params.reason_code === 'account_identifier_already_registered')

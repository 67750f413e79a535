import { Superseded } from '../core/latest'
import { Failure } from '../platform/failure'
import { VarnelRootText } from '../text/groups/app/root-text'
import { textNow } from '../text/use-text'

/** An answer outside 200 to 299, or none at all. API classes turn it into a `BackendApiError`. */
export class HttpError extends Failure {
  constructor(
    /** 0 when no answer arrived. */
    readonly status: number,
    message: string,
    /** The decoded error body, or an envelope of the same shape made here. */
    readonly data: unknown = null,
  ) {
    super(message)
  }

  override toString() {
    return `HttpError(${this.status}, ${this.message})`
  }
}

/** The account changed or the caller lost interest while the request was under way. Callers drop it silently. */
export class HttpRequestSuperseded extends Superseded {
  constructor() {
    super('request superseded')
  }
}

export type ClientEnvironmentFailure = 'unavailable' | 'mismatch' | 'invalidResponse'

const environmentTexts = {
  unavailable: 'environmentUnavailable',
  mismatch: 'environmentMismatch',
  invalidResponse: 'environmentInvalid',
} as const

/** The server is not the one this build belongs to, or could not be asked. */
export class ClientEnvironmentException extends Failure {
  constructor(
    readonly failure: ClientEnvironmentFailure,
    message: string = textNow(VarnelRootText)[environmentTexts[failure]],
  ) {
    super(message)
  }
}

/** The endpoint belongs to a contract that this server has not published; nothing was sent. */
export class ContractCapabilityError extends Failure {
  constructor(
    readonly method: string,
    readonly contractPath: string,
  ) {
    super(`${method} ${contractPath}`)
  }

  override toString() {
    return `ContractCapabilityError(${this.message})`
  }
}

import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { presentAccount } from '../../core/present-account'
import { service } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'

/** The server has decided, and nothing was paid. Any other failure leaves that open. */
const isRefusal = (thrown: unknown): boolean =>
  thrown instanceof BackendApiError && thrown.httpStatus !== null && thrown.httpStatus >= 400 && thrown.httpStatus < 500

/**
 * Gives each payment the key by which the server knows it. A payment whose answer got lost keeps its key, also when its
 * page has closed: the same one tried again is paid once.
 */
export class Payments {
  private readonly unanswered = new Map<string, string>()

  /** `what` tells one payment from another: for which work, how much. */
  pay = async <T>(what: readonly unknown[], send: (idempotencyKey: string) => Promise<T>): Promise<T> => {
    const name = JSON.stringify([presentAccount(), ...what])
    const key = this.unanswered.get(name) ?? newUuidIdempotencyKey()
    this.unanswered.set(name, key)
    try {
      const answer = await send(key)
      this.unanswered.delete(name)
      return answer
    } catch (thrown) {
      if (isRefusal(thrown)) this.unanswered.delete(name)
      throw thrown
    }
  }
}

export const payments = service('Payments', () => new Payments())

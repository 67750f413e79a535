import { Superseded } from '../core/latest'
import { sameAccount } from '../core/present-account'
import { asFailure, type Failure } from '../platform/failure'
import { BackendApiError, isGatewayPage } from './backend-api-error'
import { ContractCapabilityError } from './http-failures'

/**
 * How a write has ended. Refused: the server has decided, and what was there before stands. Unknown: no answer came, so the
 * server may have done it.
 */
export type Sent<T> =
  { readonly end: 'done'; readonly answer: T } | { readonly end: 'refused' | 'unknown'; readonly failure: Failure }

/** Turned away at the door: this try did nothing, but an earlier one may have. */
export const isOnlyThisTry = (failure: Failure): boolean =>
  failure instanceof BackendApiError &&
  (failure.isSessionExpired || failure.isRateLimited || failure.httpStatus === 408 || isGatewayPage(failure.payload))

const isRefusal = (failure: Failure): boolean =>
  failure instanceof ContractCapabilityError ||
  (failure instanceof BackendApiError && Math.floor((failure.httpStatus ?? 0) / 100) === 4)

/**
 * Sends once, for what would be done again if it were sent again. `isOpen`: it was sent before, and nobody knows whether it
 * has arrived.
 */
export async function sendOnce<T>(write: () => Promise<T>, isOpen = false): Promise<Sent<T>> {
  try {
    return { end: 'done', answer: await write() }
  } catch (thrown) {
    const failure = asFailure(thrown)
    const isDecided = isRefusal(failure) && !(isOpen && isOnlyThisTry(failure))
    return { end: isDecided ? 'refused' : 'unknown', failure }
  }
}

/** Between the tries, in milliseconds. */
const pauses = [500, 2000, 5000]

/**
 * Sends what may be sent again, since it has a key or says how things shall stand. Gives up after some ten seconds, when
 * nobody wants it any more, and when another account signs in.
 */
export async function sendAgain<T>(write: () => Promise<T>, isOpen = false): Promise<Sent<T>> {
  const isSameAccount = sameAccount()
  for (let tries = 0; ; tries++) {
    const sent = await sendOnce(write, isOpen)
    if (sent.end !== 'unknown') return sent
    const { failure } = sent
    isOpen = true
    const pause = pauses[tries]
    if (pause === undefined || failure instanceof Superseded) return { end: 'unknown', failure }
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (!isSameAccount()) return { end: 'unknown', failure }
  }
}

/** The same for who only needs the answer: fails as the last try did. */
export async function insistently<T>(write: () => Promise<T>): Promise<T> {
  const sent = await sendAgain(write)
  if (sent.end === 'done') return sent.answer
  throw sent.failure
}

/** A deletion that finds nothing has been done, perhaps by its own first try. */
export const untilGone = (remove: () => Promise<unknown>) => async (): Promise<void> => {
  try {
    await remove()
  } catch (thrown) {
    if (!(thrown instanceof BackendApiError && thrown.isGone)) throw thrown
  }
}

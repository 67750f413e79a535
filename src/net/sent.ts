import { sameAccount } from '../core/present-account'
import { asFailure, type Failure } from '../platform/failure'
import { BackendApiError } from './backend-api-error'
import { ContractCapabilityError } from './http-failures'

/** How a write has ended. Unknown: no answer came, so the server may have done it. */
export type Sent<T> =
  { readonly end: 'done'; readonly answer: T } | { readonly end: 'refused' | 'unknown'; readonly failure: Failure }

/** The server has decided. An ended session or too many requests say nothing of a try before. */
const isRefusal = (failure: Failure): boolean =>
  failure instanceof ContractCapabilityError ||
  (failure instanceof BackendApiError &&
    Math.floor((failure.httpStatus ?? 0) / 100) === 4 &&
    !(failure.isSessionExpired || failure.isRateLimited || failure.httpStatus === 408))

const pauses = [500, 2000, 5000]

/** Sends what may be sent again: it has a key, or says how things shall stand. Gives up after some seconds. */
export async function sendAgain<T>(write: () => Promise<T>): Promise<Sent<T>> {
  const isSameAccount = sameAccount()
  let sent = await sendOnce(write)
  for (const pause of pauses) {
    if (sent.end !== 'unknown') break
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (!isSameAccount()) break
    sent = await sendOnce(write)
  }
  return sent
}

export async function sendOnce<T>(write: () => Promise<T>): Promise<Sent<T>> {
  try {
    return { end: 'done', answer: await write() }
  } catch (thrown) {
    const failure = asFailure(thrown)
    return { end: isRefusal(failure) ? 'refused' : 'unknown', failure }
  }
}

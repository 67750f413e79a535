import { type HttpAnswer, TransportFailure } from '../platform/http-transport'
import { isServiceUpdating } from './http-answer-reading'
import { ClientEnvironmentException } from './http-failures'

const longestWaitSeconds = 30

interface RetriedRequest {
  readonly attempt: () => Promise<HttpAnswer>
  /** Throws when nobody wants the answer any more; asked after every wait. */
  readonly checkCurrent: () => void
  readonly onConnectionLost: () => void
}

/** Sends a read until the service is back from its update, or the reader has waited long enough. */
export async function sendWithRetry(request: RetriedRequest): Promise<HttpAnswer> {
  let waited = 0
  let answer = await sendTwice(request)
  while (isServiceUpdating(answer)) {
    const delay = retryAfterSeconds(answer)
    if (waited + delay > longestWaitSeconds) break
    await seconds(delay)
    waited += delay
    request.checkCurrent()
    answer = await sendTwice(request)
  }
  return answer
}

async function sendTwice({ attempt, checkCurrent, onConnectionLost }: RetriedRequest): Promise<HttpAnswer> {
  try {
    return await attempt()
  } catch (first) {
    if (!(first instanceof TransportFailure)) throw first
    checkCurrent()
    onConnectionLost()
    await seconds(1)
    checkCurrent()
    try {
      return await attempt()
    } catch (second) {
      const isSameFault = second instanceof ClientEnvironmentException && second.failure === 'unavailable'
      throw isSameFault ? first : second
    }
  }
}

function retryAfterSeconds({ headers }: HttpAnswer): number {
  const text = headers.get('retry-after')?.trim() ?? ''
  return /^[+-]?\d+$/.test(text) ? Math.min(Math.max(Number(text), 1), 10) : 2
}

const seconds = (count: number) => new Promise((resolve) => setTimeout(resolve, count * 1000))

import { effect, untracked } from '@preact/signals'
import { listenToLifecycle } from '../platform/app-lifecycle'

interface PollerOptions {
  /** Names what is asked for: another text starts anew, null ends it. Followed by its signals. */
  readonly wanted: () => string | null
  /** Milliseconds until the next time, asked each time. */
  readonly interval: () => number
  readonly isSeen: () => boolean
  readonly poll: () => Promise<void>
  /** Something unforeseen has ended it: whoever waits has to be told. */
  readonly onBroken: () => void
}

/** Asks again and again while somebody looks, one question at a time. Returns a function that stops it. */
export function startPoller({ wanted, interval, isSeen, poll, onBroken }: PollerOptions): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isPolling = false
  let isWanted = false

  const schedule = () => {
    clearTimeout(timer)
    if (isWanted && !isPolling) timer = setTimeout(tick, interval())
  }
  const tick = async () => {
    if (!document.hidden && isSeen()) {
      isPolling = true
      try {
        await poll()
      } catch (thrown) {
        isWanted = false
        onBroken()
        throw thrown
      } finally {
        isPolling = false
      }
    }
    schedule()
  }

  const stopFollowing = effect(() => {
    isWanted = wanted() !== null
    untracked(schedule)
  })
  const stopListening = listenToLifecycle({ resumed: () => isWanted && !isPolling && void tick() })
  return () => {
    isWanted = false
    clearTimeout(timer)
    stopFollowing()
    stopListening()
  }
}

import { Failure } from './failure'

/** Runs one piece of work at a time, in the order asked for. Not re-entrant. */
export type Lock = <T>(run: () => Promise<T>) => Promise<T>

/** The lock could not be had: another tab doesn't let go of it, or the reader has blocked the site's data. */
export class LockFailure extends Failure {}

/**
 * One holder among all open tabs of the app. A tab that closes or crashes lets go of it; for one that only hangs, nobody
 * waits longer than these milliseconds.
 */
export const tabLock =
  (name: string, patience = 10_000): Lock =>
  async (run) => {
    // Browsers offer them only to pages that came over a safe connection.
    if (!navigator.locks) throw new LockFailure(`${name}: no locks on this page`)
    let work: ReturnType<typeof run> | undefined
    const waiting = new AbortController()
    const timer = setTimeout(() => waiting.abort(), patience)
    try {
      return await navigator.locks.request(name, { signal: waiting.signal }, () => {
        clearTimeout(timer)
        work = run()
        return work
      })
    } catch (error) {
      // WebKit takes the lock from a page that was left. What it was doing goes on when it comes back.
      if (work) return await work
      if (!(error instanceof DOMException)) throw error
      throw new LockFailure(`${name}: ${error.name}`, { cause: error })
    } finally {
      clearTimeout(timer)
    }
  }

/** One holder in this page, for what other tabs don't touch. */
export function pageLock(): Lock {
  let last: Promise<unknown> = Promise.resolve()
  return (run) => {
    const result = last.then(run)
    last = result.catch(() => {})
    return result
  }
}

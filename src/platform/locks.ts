/** Runs one piece of work at a time, in the order asked for. Not re-entrant. */
export type Lock = <T>(run: () => Promise<T>) => Promise<T>

/** One holder among all open tabs of the app. A tab that closes or crashes lets go of it. */
export const tabLock =
  (name: string): Lock =>
  async (run) =>
    await navigator.locks.request(name, run)

/** One holder in this page, for what other tabs don't touch. */
export function pageLock(): Lock {
  let last: Promise<unknown> = Promise.resolve()
  return (run) => {
    const result = last.then(run)
    last = result.catch(() => {})
    return result
  }
}

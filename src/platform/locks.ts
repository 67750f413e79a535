/** Runs one piece of work at a time, in the order asked for. Not re-entrant. */
export type Lock = <T>(run: () => Promise<T>) => Promise<T>

/** One holder among all open tabs of the app. A tab that closes or crashes lets go of it. */
export const tabLock =
  (name: string): Lock =>
  async (run) =>
    await navigator.locks.request(name, run)

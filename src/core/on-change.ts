import { effect, untracked } from '@preact/signals'

/** Runs `react` whenever `read` gives another value; not for the present one. Returns a function that stops it. */
export function onChange<T>(read: () => T, react: (value: T, previous: T) => void): () => void {
  let previous = untracked(read)
  return effect(() => {
    const value = read()
    if (Object.is(value, previous)) return
    const former = previous
    previous = value
    untracked(() => react(value, former))
  })
}

/** Ends when `read` gives true, at once or some day. */
export function until(read: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    const stop = effect(() => {
      if (!read()) return
      resolve()
      // The effect that runs at once has no end yet.
      queueMicrotask(() => stop())
    })
  })
}

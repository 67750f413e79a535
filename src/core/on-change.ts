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

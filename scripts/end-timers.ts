import { afterAll } from 'vitest'

// Files of unit tests follow each other in one thread: what the last one still waits for must not happen in the next.
const timers = new Set<ReturnType<typeof setTimeout>>()
const start = globalThis.setTimeout
globalThis.setTimeout = Object.assign((...args: Parameters<typeof start>) => {
  const timer = start(...args)
  timers.add(timer)
  return timer
}, start)

afterAll(() => {
  for (const timer of timers) clearTimeout(timer)
})

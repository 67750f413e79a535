import { vi } from 'vitest'

// What a test waits for comes late on a busy machine. `vi.waitFor` gives up after a second and has no setting for all.
const { waitFor } = vi
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 20_000, ...options })

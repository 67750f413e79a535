import type { ScopedPlatformKvStore } from './key-value-store'

/** For tests: a store that lives in memory alone. */
export const memoryKvStore = (values = new Map<string, string>()): ScopedPlatformKvStore => ({
  getString: (key) => values.get(key) ?? null,
  setString: (key, value) => void values.set(key, value),
  remove: (key) => void values.delete(key),
  change(key, change) {
    const value = change(values.get(key) ?? null)
    if (value === null) values.delete(key)
    else values.set(key, value)
  },
  keys: () => [...values.keys()],
  clearAll: () => values.clear(),
  saved: async () => {},
})

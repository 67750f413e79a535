import type { ScopedPlatformKvStore } from '../../platform/key-value-store'
import { type Lock, pageLock } from '../../platform/locks'
import { memoryKvStore } from '../../platform/memory-kv-store'
import type { StorageDevice } from './storage-device'

/** A device for tests. Services opened over the same one are tabs of one browser. */
export function memoryDevice(): StorageDevice {
  const stores = new Map<string, ScopedPlatformKvStore>()
  const sealed = new Map<string, string>()
  const watchers = new Map<string, (() => void)[]>()
  const locks = new Map<string, Lock>()
  const at = <T>(map: Map<string, T>, name: string, make: () => T): T => {
    if (!map.has(name)) map.set(name, make())
    return map.get(name) as T
  }
  return {
    lock: (name) => at(locks, name, pageLock),
    vault: {
      read: async (entry) => sealed.get(entry) ?? null,
      write: async (entry, text) => {
        sealed.set(entry, text)
        for (const changed of watchers.get(entry) ?? []) changed()
      },
      remove: async (entry) => void sealed.delete(entry),
      watch: (entry, changed) => void at(watchers, entry, () => []).push(changed),
    },
    openStore: async (name) => at(stores, name, memoryKvStore),
  }
}

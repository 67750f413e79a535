import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'

interface AccountValue<T> {
  read(): T | null
  write(value: T | null): void
}

/** Plain data that belongs to whoever is signed in now, also later. Without a name it lives in memory. */
export function accountValue<T>(name: string | undefined): AccountValue<T> {
  if (!name) {
    let held: T | null = null
    return {
      read: () => held,
      write: (value) => {
        held = value
      },
    }
  }
  const storage = find(localStorageService)
  let userId = ''
  /** Whoever was the first to be signed in while this is open. */
  const owner = () => {
    userId ||= storage.userId ?? ''
    return userId
  }
  const record: AccountRecord<T | null> = { key: name, fromJson: (json) => (json as T | undefined) ?? null }
  return {
    read: () => (owner() ? storage.readRecord(record, userId) : null),
    write: (value) => {
      if (owner()) storage.writeRecord(record, value, userId)
    },
  }
}

import { findAwake } from './registry'
import { localStorageService } from './storage/local-storage-service'

/**
 * Who is signed in, as a text that changes with the account and with sign-out, never with a refresh of tokens. Read in
 * an effect or a component, it is followed.
 */
export function presentAccount(): string {
  const storage = findAwake(localStorageService)
  storage?.authRevision.value
  return storage?.sessionIdentity ?? ''
}

/** Whether nobody is signed in; followed in the same way. */
export function isGuest(): boolean {
  const storage = findAwake(localStorageService)
  storage?.authRevision.value
  return storage?.hasStoredSession === false
}

import { untracked } from '@preact/signals'
import { findExisting } from './registry'
import { localStorageService } from './storage/local-storage-service'

/**
 * Who is signed in, as a text that changes with the account and with sign-out, never with a refresh of tokens. Read in
 * an effect or a component, it is followed.
 */
export function presentAccount(): string {
  const storage = findExisting(localStorageService)
  storage?.authRevision.value
  return storage?.sessionIdentity ?? ''
}

/** Whether nobody is signed in; followed in the same way. */
export function isGuest(): boolean {
  const storage = findExisting(localStorageService)
  storage?.authRevision.value
  return storage?.hasStoredSession === false
}

/** Tells later whether the device is still in the same hands, for answers that are of use to one account only. */
export function sameAccount(): () => boolean {
  const account = untracked(presentAccount)
  return () => account === untracked(presentAccount)
}

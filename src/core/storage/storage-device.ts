import { openPlatformKvStore, type ScopedPlatformKvStore } from '../../platform/key-value-store'
import { type Lock, tabLock } from '../../platform/locks'
import { type CredentialVault, PlatformCredentialVault } from '../../platform/secure-storage'

/** The parts of the device that local storage stands on. */
export interface StorageDevice {
  readonly vault: CredentialVault
  openStore(name: string): Promise<ScopedPlatformKvStore>
  /** Locks of one name exclude each other in all open tabs. Waiting for one fails after so many milliseconds. */
  lock(name: string, patience?: number): Lock
}

export const platformDevice = (): StorageDevice => ({
  vault: new PlatformCredentialVault(),
  openStore: openPlatformKvStore,
  lock: tabLock,
})

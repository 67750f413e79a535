import { StorageFailure, Table, watchStay } from './database'
import { forgetPictures } from './picture-store'
import { openTabChannel } from './tab-channel'

/** Where the device keeps credentials. A phone's keychain serves as well as the browser's own storage. */
export interface CredentialVault {
  read(entry: string): Promise<string | null>
  write(entry: string, text: string): Promise<void>
  remove(entry: string): Promise<void>
  /** Calls back after another tab has written the entry, or may have. */
  watch(entry: string, changed: () => void): void
}

interface SealedText {
  readonly key: CryptoKey
  readonly nonce: Uint8Array<ArrayBuffer>
  readonly sealed: ArrayBuffer
}

/**
 * The browser has no keychain. Entries are sealed with a key that scripts may use but never read out, so that a copy of
 * the page's storage holds no token in the clear. Every write takes a new key: an entry and its key can't be parted.
 */
export class PlatformCredentialVault implements CredentialVault {
  private readonly table = new Table('varnel_credentials')
  private readonly tabs = openTabChannel('varnel_credentials')

  async read(entry: string): Promise<string | null> {
    const stored = (await this.table.get(entry)) as SealedText | undefined
    if (!stored) return null
    return this.sealing(async () => {
      const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: stored.nonce }, stored.key, stored.sealed)
      return new TextDecoder().decode(text)
    })
  }

  async write(entry: string, text: string): Promise<void> {
    const stay = watchStay()
    const stored = await this.sealing(async (): Promise<SealedText> => {
      const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
      const nonce = crypto.getRandomValues(new Uint8Array(12))
      const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, key, new TextEncoder().encode(text))
      return { key, nonce, sealed }
    })
    const put = () => {
      stay.refuseIfBack()
      return this.table.write([[entry, stored]])
    }
    // Tokens are good for one use: without the new ones the reader would be signed out at the next start.
    await put().catch(async (failure) => {
      if (failure.cause?.name !== 'QuotaExceededError') throw failure
      await forgetPictures().catch(() => {})
      await put()
    })
    this.tabs?.postMessage(entry)
  }

  remove(entry: string): Promise<void> {
    return this.table.write([[entry, null]])
  }

  watch(entry: string, changed: () => void): void {
    this.tabs?.addEventListener('message', ({ data }) => {
      if (data === entry) changed()
    })
    // A page that the browser had kept for the way back has heard of nothing.
    addEventListener('pageshow', ({ persisted }) => persisted && changed())
  }

  private async sealing<T>(work: () => Promise<T>): Promise<T> {
    // Browsers offer these operations only to pages that came over a safe connection.
    if (!crypto.subtle) throw new StorageFailure('No encryption on this page')
    try {
      return await work()
    } catch (error) {
      throw new StorageFailure('Credentials could not be sealed or opened', { cause: error })
    }
  }
}

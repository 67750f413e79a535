import { type FileStore, openFileStore } from '../../platform/file-store'
import { find, service } from '../registry'
import { localStorageService } from './local-storage-service'
import { storageNamespace } from './storage-namespace'

/**
 * The larger things that an account keeps on the device: drafts, own books, their pictures. Each is read when it is needed
 * and held by whoever needs it.
 */
export class AccountFiles {
  constructor(
    private readonly files: FileStore,
    private readonly presentUserId: () => string | null,
  ) {}

  /** A folder of the account, which stays that account's when another one signs in meanwhile. */
  folder(name: string, userId = this.presentUserId()): FileStore {
    return within(this.files, `${placeOf(userId)}${name}/`)
  }

  /** Removes a folder of all accounts but the present one. */
  async removeFromOthers(name: string): Promise<void> {
    const accounts = new Set([...(await this.files.list()).keys()].map((path) => path.slice(0, path.indexOf('/') + 1)))
    for (const account of accounts) {
      if (account !== placeOf(this.presentUserId())) await this.files.removeAll(`${account}${name}/`)
    }
  }

  erase = (userId: string): Promise<void> => this.files.removeAll(placeOf(userId))
}

export const accountFiles = service('AccountFiles', () => {
  const name = `varnel_account_files.${storageNamespace()}`
  return new AccountFiles(openFileStore(name), () => find(localStorageService).userId)
})

/** Removes everything that the device keeps for an account which is no more, and its session. */
export async function eraseAccount(userId: string): Promise<void> {
  find(localStorageService).eraseDeletedAccount(userId)
  await find(accountFiles).erase(userId)
}

const placeOf = (userId: string | null) => `${encodeURIComponent(userId || 'anonymous')}/`

function within(files: FileStore, folder: string): FileStore {
  const inside = <T>(found: ReadonlyMap<string, T>): ReadonlyMap<string, T> =>
    new Map([...found].map(([path, it]) => [path.slice(folder.length), it]))
  return {
    readText: (path) => files.readText(folder + path),
    readBytes: (path) => files.readBytes(folder + path),
    write: (contents) =>
      files.write(Object.fromEntries(Object.entries(contents).map(([path, content]) => [folder + path, content]))),
    remove: (path) => files.remove(folder + path),
    removeAll: (prefix = '') => files.removeAll(folder + prefix),
    readTexts: async (prefix) => inside(await files.readTexts(folder + prefix)),
    list: async (prefix = '') => inside(await files.list(folder + prefix)),
  }
}

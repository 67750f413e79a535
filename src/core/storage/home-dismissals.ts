import type { AccountRecord } from './account-record'
import type { LocalStorageService } from './local-storage-service'

/** Ids stored newest first, each once. */
type IdList = readonly string[]

const longest = 500

const IdList = {
  fromJson: (json: unknown): IdList =>
    Array.isArray(json) ? unique(json.filter((id) => typeof id === 'string' && id !== '')) : [],

  /** The given ids first, in their order, then the others. */
  withFirst: (stored: IdList, ids: IdList): IdList =>
    unique([...ids.map((id) => id.trim()).filter((id) => id !== ''), ...stored]).slice(0, longest),

  without: (stored: IdList, id: string): IdList => stored.filter((other) => other !== id.trim()),
}

const unique = (ids: IdList): IdList => [...new Set(ids)]

/** What a reader has dismissed from the home feed, and which of it the server does not know yet. */
export class HomeDismissals {
  private readonly dismissed: AccountRecord<IdList>
  private readonly unsynced: AccountRecord<IdList>

  constructor(kind: 'works' | 'collections') {
    this.dismissed = { key: `home.dismissed_${kind}`, fromJson: IdList.fromJson }
    this.unsynced = { key: `home.pending_sync_dismissed_${kind}`, fromJson: IdList.fromJson }
  }

  ids = (storage: LocalStorageService, userId?: string): ReadonlySet<string> =>
    new Set(storage.readRecord(this.dismissed, userId))

  unsyncedIds = (storage: LocalStorageService, userId?: string): IdList => storage.readRecord(this.unsynced, userId)

  add(storage: LocalStorageService, id: string): void {
    putFirst(storage, this.dismissed, [id])
  }

  addUnsynced(storage: LocalStorageService, id: string, userId?: string): void {
    putFirst(storage, this.unsynced, [id], userId)
  }

  remove(storage: LocalStorageService, id: string, userId?: string): void {
    takeOut(storage, this.dismissed, id, userId)
    takeOut(storage, this.unsynced, id, userId)
  }

  removeUnsynced(storage: LocalStorageService, id: string, userId?: string): void {
    takeOut(storage, this.unsynced, id, userId)
  }

  /** What was dismissed as a guest goes to the account that signed in, which has yet to tell the server. */
  moveFromGuest(storage: LocalStorageService, userId: string): void {
    const ids = storage.readRecord(this.dismissed, 'anonymous')
    if (ids.length === 0) return
    putFirst(storage, this.dismissed, ids, userId)
    putFirst(storage, this.unsynced, ids, userId)
    storage.writeRecord(this.dismissed, null, 'anonymous')
  }
}

export const dismissedWorks = new HomeDismissals('works')
export const dismissedCollections = new HomeDismissals('collections')

function putFirst(storage: LocalStorageService, record: AccountRecord<IdList>, ids: IdList, userId?: string): void {
  storage.changeRecord(record, (stored) => orNull(IdList.withFirst(stored, ids)), userId)
}

function takeOut(storage: LocalStorageService, record: AccountRecord<IdList>, id: string, userId?: string): void {
  storage.changeRecord(record, (stored) => orNull(IdList.without(stored, id)), userId)
}

const orNull = (ids: IdList) => (ids.length > 0 ? ids : null)

import { computed, signal } from '@preact/signals'
import { isJsonObject, type Json } from '../../core/json'
import { compareNewestFirst } from '../../core/newest-first'
import { presentAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { keepStored } from '../../platform/file-store'
import { type CreateCenterDraft, draftFromJson, draftToJson } from './draft'
import { DraftPictures } from './draft-pictures'

/** A draft, and what its author has chosen for its release. */
export interface StoredDraft {
  readonly draft: CreateCenterDraft
  readonly release: Json
}

const prefix = 'create_center.draft.'

/** One record a draft: a damaged one costs no other, and a published draft goes with all that belongs to it. */
const recordOf = (id: string): AccountRecord<StoredDraft | null> => ({
  key: prefix + encodeURIComponent(id),
  fromJson: (json) => {
    const { draft: fields, release } = isJsonObject(json) ? json : ({} as Json)
    const draft = isJsonObject(fields) ? draftFromJson(fields) : null
    return draft && { draft, release: isJsonObject(release) ? release : {} }
  },
  toJson: (stored) => stored && { ...stored, draft: draftToJson(stored.draft) },
})

/** What authors have begun on this device. Each account finds its own; who writes for one names it. */
export class DraftStore {
  private readonly revision = signal(0)

  constructor() {
    // Another tab may have written meanwhile.
    listenToLifecycle({ resumed: () => this.revision.value++ })
  }

  /** The newest first. */
  readonly all = computed((): readonly CreateCenterDraft[] => {
    presentAccount()
    void this.revision.value
    const storage = find(localStorageService)
    return storage
      .recordKeys(prefix)
      .flatMap((key) => this.read(decodeURIComponent(key.slice(prefix.length)))?.draft ?? [])
      .sort((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt))
  })

  find = (id: string, userId?: string): CreateCenterDraft | null => this.read(id, userId)?.draft ?? null

  save(draft: CreateCenterDraft, userId?: string, release: Json = this.release(draft.id, userId)): void {
    keepStored()
    find(localStorageService).writeRecord(recordOf(draft.id), { draft, release }, userId)
    this.revision.value++
  }

  release = (id: string, userId?: string): Json => this.read(id, userId)?.release ?? {}

  /** Ends when the device has written it down; fails when it can't. */
  saved = (id: string, userId?: string): Promise<void> => find(localStorageService).recordSaved(recordOf(id), userId)

  /** With its release and its pictures, unless another draft inherits these. */
  remove(id: string, userId?: string, heirId?: string): void {
    find(localStorageService).writeRecord(recordOf(id), null, userId)
    this.revision.value++
    const pictures = new DraftPictures(id, userId)
    void (heirId ? pictures.moveTo(new DraftPictures(heirId, userId)) : pictures.keepOnly([]))
  }

  private read = (id: string, userId?: string) => find(localStorageService).readRecord(recordOf(id), userId)
}

export const draftStore = service('DraftStore', () => new DraftStore())

import { type AuthorImportChapter, ImportChapterReference } from '../../api/publishing/author-import'
import { isJsonObject, type Json } from '../../core/json'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { Failure } from '../../platform/failure'

type ChapterReference = Pick<AuthorImportChapter, 'chapterDraftId' | 'revision'>

/** Chapters of an imported book that a work is still to get. */
export interface PendingBookAppend {
  readonly sessionId: string
  /** With which they are sent, however often, so that the work gets them once. */
  readonly key: string
  readonly chapters: readonly ChapterReference[]
  /** The server has forgotten the book. */
  readonly expired: boolean
}

function readAppend(json: unknown): PendingBookAppend | null {
  if (!isJsonObject(json)) return null
  const { session_id: sessionId, key, chapters, expired } = json
  const isSound = [sessionId, key].every((it) => typeof it === 'string' && it !== '') && Array.isArray(chapters)
  if (!isSound || chapters.length === 0) return null
  try {
    return {
      sessionId: String(sessionId),
      key: String(key),
      chapters: chapters.map((it) => ImportChapterReference(it as Json)),
      expired: expired === true,
    }
  } catch (thrown) {
    if (thrown instanceof Failure) return null
    throw thrown
  }
}

/** By the id of the work. A damaged entry stands for none. */
function byWork<T>(key: string, read: (json: unknown) => T | null, write: (value: T) => unknown) {
  const record: AccountRecord<ReadonlyMap<string, T>> = {
    key,
    fromJson: (json) => {
      const entries = isJsonObject(json) ? Object.entries(json) : []
      return new Map(
        entries.flatMap(([id, it]) => {
          const value = read(it)
          return value === null ? [] : [[id, value] as const]
        }),
      )
    },
    toJson: (values) => Object.fromEntries([...values].map(([id, value]) => [id, write(value)])),
  }
  return {
    all: (): ReadonlyMap<string, T> => find(localStorageService).readRecord(record),

    of: (workId: string): T | null => find(localStorageService).readRecord(record).get(workId) ?? null,

    save(workId: string, value: T): void {
      find(localStorageService).changeRecord(record, (values) => new Map(values).set(workId, value))
    },

    /** Ends when the device has written it down; fails when it can't. */
    saved: (): Promise<void> => find(localStorageService).recordSaved(record),

    /** Only while it still is as it should be. */
    remove(workId: string, isSame: (value: T) => boolean = () => true): void {
      find(localStorageService).changeRecord(record, (values) => {
        const others = [...values].filter(([id, value]) => id !== workId || !isSame(value))
        return others.length > 0 ? new Map(others) : null
      })
    },
  }
}

export const pendingBookAppends = byWork('create_center.pending_book_appends', readAppend, (append) => ({
  session_id: append.sessionId,
  key: append.key,
  ...(append.expired && { expired: true }),
  chapters: append.chapters.map(({ chapterDraftId, revision }) => ({ chapter_draft_id: chapterDraftId, revision })),
}))

/** Summaries of new works that could not be sent when these were published. */
export const pendingSummaries = byWork<string>(
  'create_center.pending_summaries',
  (json) => (typeof json === 'string' ? json : null),
  (summary) => summary,
)

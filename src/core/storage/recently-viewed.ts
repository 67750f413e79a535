import { isJsonObject, type Json, jsonIntOrNull, jsonString, jsonStringOrNull } from '../json'
import type { AccountRecord } from './account-record'
import type { LocalStorageService } from './local-storage-service'

const kinds = ['collection', 'discussion'] as const

/** A booklist, or a post in the discussion of one, that the reader has looked at. */
export interface RecentlyViewedEntry {
  readonly kind: (typeof kinds)[number]
  readonly id: string
  /** The booklist that it belongs to. */
  readonly collectionId: string
  readonly title: string
  readonly subtitle: string
  readonly viewedAt: Date
  readonly avatarUrl: string | null
  readonly covers: readonly { readonly coverUrl: string | null; readonly sourceLocale: string | null }[]
  readonly bookCount: number | null
}

const mostOfAKind = 30

/** Null for what cannot be opened again. */
function readEntry(json: unknown): RecentlyViewedEntry | null {
  if (!isJsonObject(json)) return null
  const kind = kinds.find((kind) => kind === json.kind)
  const { id, collection_id: collectionId } = json
  const viewedAt = new Date(jsonString(json, 'viewed_at'))
  if (!kind || typeof id !== 'string' || typeof collectionId !== 'string' || !id || !collectionId) return null
  if (Number.isNaN(viewedAt.getTime())) return null
  const covers = Array.isArray(json.covers) ? json.covers.filter(isJsonObject) : []
  return {
    kind,
    id,
    collectionId,
    title: jsonString(json, 'title'),
    subtitle: jsonString(json, 'subtitle'),
    viewedAt,
    avatarUrl: jsonStringOrNull(json, 'avatar_url'),
    covers: covers.map((cover: Json) => ({
      coverUrl: jsonStringOrNull(cover, 'url'),
      sourceLocale: jsonStringOrNull(cover, 'locale'),
    })),
    bookCount: jsonIntOrNull(json, 'book_count'),
  }
}

const writeEntry = ({ covers, ...entry }: RecentlyViewedEntry) => ({
  kind: entry.kind,
  id: entry.id,
  collection_id: entry.collectionId,
  title: entry.title,
  subtitle: entry.subtitle,
  viewed_at: entry.viewedAt.toISOString(),
  ...(entry.avatarUrl !== null && { avatar_url: entry.avatarUrl }),
  ...(covers.length > 0 && { covers: covers.map(({ coverUrl: url, sourceLocale: locale }) => ({ url, locale })) }),
  ...(entry.bookCount !== null && { book_count: entry.bookCount }),
})

/** The newest first. */
export const recentlyViewed: AccountRecord<readonly RecentlyViewedEntry[]> = {
  key: 'profile.recently_viewed',
  fromJson: (json) => (Array.isArray(json) ? json.flatMap((item) => readEntry(item) ?? []) : []),
  toJson: (entries) => entries.map(writeEntry),
}

/** Guests keep no history. */
export function rememberViewed(storage: LocalStorageService, entry: RecentlyViewedEntry): void {
  if (!storage.userId) return
  storage.changeRecord(recentlyViewed, (entries) => {
    const others = entries.filter(({ kind, id }) => kind !== entry.kind || id !== entry.id)
    const all = [entry, ...others]
    return kinds.flatMap((kind) => all.filter((it) => it.kind === kind).slice(0, mostOfAKind)).sort(byTime)
  })
}

const byTime = (a: RecentlyViewedEntry, b: RecentlyViewedEntry) => b.viewedAt.getTime() - a.viewedAt.getTime()

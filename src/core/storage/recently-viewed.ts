import { date, intOrNull, list, type ModelOf, model, objects, text, textOrNull, word } from '../model'
import type { AccountRecord } from './account-record'
import type { LocalStorageService } from './local-storage-service'

const kinds = ['collection', 'discussion'] as const

const Cover = model({ coverUrl: textOrNull('url'), sourceLocale: textOrNull('locale') })

const StoredEntry = model({
  kind: word('kind', kinds, null),
  id: text('id'),
  /** The booklist that it belongs to. */
  collectionId: text('collection_id'),
  title: text('title'),
  subtitle: text('subtitle'),
  viewedAt: date('viewed_at'),
  avatarUrl: textOrNull('avatar_url'),
  covers: objects('covers', Cover),
  bookCount: intOrNull('book_count'),
})
type StoredEntry = ModelOf<typeof StoredEntry>

/** A booklist, or a post in the discussion of one, that the reader has looked at. */
export interface RecentlyViewedEntry extends StoredEntry {
  readonly kind: (typeof kinds)[number]
  readonly viewedAt: Date
}

const mostOfAKind = 30

const canBeOpened = (entry: StoredEntry): entry is RecentlyViewedEntry =>
  entry.kind !== null && entry.viewedAt !== null && entry.id !== '' && entry.collectionId !== ''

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
  fromJson: (json) => list('entries', StoredEntry)({ entries: json }).filter(canBeOpened),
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

import { parseIsoDate } from '../../core/iso-date'
import { isJsonObject, type Json, jsonString } from '../../core/json'
import {
  type Field,
  flag,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  text,
  textOrNull,
  texts,
  trimmedOrNull,
} from '../../core/model'
import { ReaderFeedCollectionWork } from './collection'

const discussionStatuses = [
  'not_open',
  /** Somebody has asked to open it. */
  'pending',
  'rejected',
  'open',
  'closed_by_owner',
  'closed_by_operator',
  'paused_not_public',
] as const

export type CollectionDiscussionStatus = (typeof discussionStatuses)[number]

export const CollectionDiscussionStatus = {
  read: (map: Json, key: string, isOpen: boolean): CollectionDiscussionStatus =>
    discussionStatuses.find((status) => status === jsonString(map, key)) ?? (isOpen ? 'open' : 'not_open'),

  /** Whether there may be posts to read, also where nobody may write any more. */
  hasOpened: (status: CollectionDiscussionStatus): boolean => !['not_open', 'pending', 'rejected'].includes(status),
}

/** What the owner has put in and taken out since the reader last looked. */
export interface ReaderCollectionMembershipChange {
  readonly changedAt: Date
  readonly addedCount: number
  readonly removedCount: number
  readonly addedBooks: readonly { readonly workId: string; readonly title: string }[]
}

const mostNamedBooks = 3
const isCount = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 0

const membershipChange: Field<ReaderCollectionMembershipChange | null> = ({ latest_membership_change: change }) => {
  if (!isJsonObject(change)) return null
  const { changed_at, added_count, removed_count, added_books } = change
  // Without a zone the time could be any of a day's.
  const changedAt = /(z|[+-]\d\d:?\d\d)$/i.test(String(changed_at)) ? parseIsoDate(String(changed_at)) : null
  if (!changedAt || !isCount(added_count) || !isCount(removed_count) || added_count + removed_count === 0) return null
  const books = (Array.isArray(added_books) ? added_books : [])
    .filter(isJsonObject)
    .filter(({ work_id, title }) => typeof work_id === 'string' && typeof title === 'string')
    .map((book) => ({ workId: jsonString(book, 'work_id').trim(), title: jsonString(book, 'title').trim() }))
    .filter(({ workId, title }) => workId !== '' && title !== '')
  const unique = [...new Map(books.toReversed().map((book) => [book.workId, book])).values()].toReversed()
  return {
    changedAt,
    addedCount: added_count,
    removedCount: removed_count,
    addedBooks: unique.slice(0, Math.min(added_count, mostNamedBooks)),
  }
}

/** A booklist as its own page shows it. */
export const ReaderCollectionDetail = model(
  {
    collectionId: text('collection_id'),
    latestMembershipChange: membershipChange,
    title: text('title'),
    avatarUrl: trimmedOrNull('avatar_url'),
    ownerLabel: text('owner_label'),
    description: text('description'),
    bookCount: int('book_count'),
    subscriberCount: int('subscriber_count'),
    tags: texts('tags'),
    recommendationReason: textOrNull('recommendation_reason'),
    books: list('books', ReaderFeedCollectionWork),
    visibility: textOrNull('visibility'),
    /** "reader_list" for one that a reader made. */
    collectionType: textOrNull('collection_type'),
    subscribed: flag('subscribed'),
    owned: flag('owned'),
    discussionStatus: (map) =>
      CollectionDiscussionStatus.read(map, 'discussion_status', looseFlag('discussion_enabled')(map)),
  },
  { isPublic: ({ visibility }) => visibility === 'public' },
)
export interface ReaderCollectionDetail extends ModelOf<typeof ReaderCollectionDetail> {}

/** The reader's place in a booklist's discussion. */
export const CollectionMembership = model({
  member: looseFlag('member'),
  level: intOrNull('level'),
  /** They have to join before they may write. */
  joinRequired: looseFlag('join_required'),
})
export interface CollectionMembership extends ModelOf<typeof CollectionMembership> {}

import type { Context } from 'hono'
import type { Account } from '../accounts'
import { titleFor } from '../editions'
import type { Booklist } from '../library/booklists'
import { chancesOf, idOf } from '../library/ids'
import { workOf } from '../library/library'
import { mediaAddress } from '../library/media'
import { Refusal } from '../refusal'
import { accountOf } from '../request'
import type { State } from '../state'
import { isAskedInChinese, worded } from '../words'
import { userOf } from './users'
import { originOf, ratingOf } from './works'

export const isSubscribed = ({ subscriptions }: State, account: Account | null, { id }: Booklist): boolean =>
  !!account && subscriptions.of(account).includes(id)

export const canManage = ({ ownerId, managers }: Booklist, account: Account | null): boolean =>
  !!account && (ownerId === account.userId || managers.includes(account.userId))

/** Lists that the reader may see; a private one is its owner's. */
export const visibleBooklists = ({ booklists }: State, account: Account | null): readonly Booklist[] =>
  booklists().filter((list) => list.visibility === 'public' || canManage(list, account))

export function requiredBooklist(c: Context, state: State, id: string): Booklist {
  const found = visibleBooklists(state, accountOf(c, state)).find((list) => list.id === id)
  if (!found) throw new Refusal(404, 'not_found')
  return found
}

/** One that the reader may change. */
export function managedBooklist(c: Context, state: State, id: string): Booklist {
  const list = requiredBooklist(c, state, id)
  if (!canManage(list, accountOf(c, state))) throw new Refusal(403, 'forbidden')
  return list
}

export const ownerLabel = (c: Context, state: State, { ownerId }: Booklist): string =>
  (ownerId && userOf(c, state, ownerId)?.display_name) || worded(c, ['编辑部', 'The editors'])

export function coversOf(c: Context, { books }: Booklist) {
  return books.slice(0, 4).flatMap(({ workId }) => {
    const work = workOf(workId)
    return work ? { source_locale: work.language, cover_url: mediaAddress(originOf(c), 'covers', workId) } : []
  })
}

function bookAnswer(c: Context, state: State, { workId, reason }: Booklist['books'][number]) {
  const work = workOf(workId)
  if (!work) return []
  return {
    work_id: workId,
    edition_id: idOf('edition', `${work.name}-${work.language}`),
    title: titleFor(c, state, work),
    author: work.author,
    cover_url: mediaAddress(originOf(c), 'covers', workId),
    source_locale: work.language,
    recommendation_reason: reason,
    rating_average: ratingOf(work).average || null,
  }
}

/** A booklist as lists show it, with its first books; its own page has them all. */
export function booklistCard(c: Context, state: State, list: Booklist, books = 6) {
  const account = accountOf(c, state)
  const followed = isSubscribed(state, account, list)
  return {
    collection_id: list.id,
    title: list.title,
    avatar_url: null,
    owner_label: ownerLabel(c, state, list),
    owner_id: list.ownerId,
    owner_type: list.ownerId ? 'reader' : 'operator',
    origin: list.isByAi ? 'ai_generated' : 'curated',
    description: list.description,
    recommendation_reason: null,
    book_count: list.books.length,
    subscriber_count: list.subscribers + (followed ? 1 : 0),
    tags: list.tags,
    books: list.books.slice(0, books).flatMap((book) => bookAnswer(c, state, book)),
    subscribed: followed,
    visibility: list.visibility,
    locale: isAskedInChinese(c) ? 'zh-Hans' : 'en',
  }
}

const typeOf = ({ ownerId, isOfAuthor }: Booklist) => {
  if (!ownerId) return 'editorial'
  return isOfAuthor ? 'author_collection' : 'reader_list'
}

/** Whoever owns the list knows what they have changed. */
function latestChange(c: Context, state: State, { latestChange: change, ownerId }: Booklist) {
  if (!change || ownerId === accountOf(c, state)?.userId) return null
  return {
    changed_at: change.at,
    added_count: change.added.length,
    removed_count: change.removed,
    added_books: change.added.slice(0, 3).map((workId) => {
      const work = workOf(workId)
      return { work_id: workId, title: work && titleFor(c, state, work) }
    }),
  }
}

export function booklistDetail(c: Context, state: State, list: Booklist) {
  return {
    ...booklistCard(c, state, list, list.books.length),
    collection_type: typeOf(list),
    owned: list.ownerId !== null && list.ownerId === accountOf(c, state)?.userId,
    discussion_status: list.discussion,
    discussion_enabled: list.discussion === 'open',
    latest_membership_change: latestChange(c, state, list),
  }
}

/** How much somebody has done for a discussion, in the same words wherever it is told. */
export const levelIn = (listId: string, userId: string): number => 1 + Math.floor(6 * chancesOf(`${listId}${userId}`)())

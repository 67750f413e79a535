import type { OwnBook } from '../own-books/own-books'
import { worksOf } from './authors'
import { firstBooklists } from './booklists'
import { firstEssays } from './essays'
import { chancesOf, idOf, pick } from './ids'
import { workOf } from './library'
import { firstOwnBooks } from './own-books'
import { people } from './people'
import { daysAgo } from './times'

/** What can have happened, as often as it does: some of them come several times. */
const events = [
  'comment_reply',
  'review_like',
  'new_chapter',
  'new_in_booklist',
  'follower',
  'discussion_reply',
  'new_chapter',
  'essay_like',
  'essay_comment',
  'same_passage',
  'chapter_comment_like',
  'own_book_comment',
  'published',
  'comment_refused',
  'welcome',
] as const
export type NoticeEvent = (typeof events)[number]

/** Something that a reader is told of. What it says is put into words when it is asked for. */
export interface Notice {
  readonly id: string
  readonly event: NoticeEvent
  readonly actorId: string | null
  /** The work, booklist, essay or own book that it is about. */
  readonly aboutId: string | null
  readonly createdAt: string
  readonly readAt: string | null
}

const withoutActor: readonly NoticeEvent[] = [
  'new_chapter',
  'new_in_booklist',
  'published',
  'comment_refused',
  'welcome',
]

/** What has happened around a reader's shelf, works and booklists, the newest first. */
export function madeNotices(
  userId: string,
  shelf: readonly string[],
  count: number,
  unread: number,
): readonly Notice[] {
  if (count === 0) return []
  const chance = chancesOf(`notices-${userId}`)
  const others = people().filter(({ id }) => id !== userId)
  const ownWorks = worksOf(userId).map(({ id }) => id)
  const around = [...ownWorks, ...shelf].filter((id) => workOf(id))
  const isOwn = (it: { readonly userId?: string; readonly ownerId?: string | null }) =>
    it.userId === userId || it.ownerId === userId
  const essays = firstEssays().filter(isOwn)
  const booklists = firstBooklists().filter(({ visibility }) => visibility === 'public')
  const circleOf = ({ ownerId, recipients }: OwnBook) => [ownerId, ...recipients.map((it) => it.userId)]
  const ownBooks = firstOwnBooks().filter((book) => book.isShared && circleOf(book).includes(userId))
  const placesOf = (event: NoticeEvent): readonly string[] => {
    if (event === 'follower' || event === 'welcome') return []
    if (event === 'published') return ownWorks
    if (event === 'own_book_comment') return ownBooks.map(({ id }) => id)
    if (event.startsWith('essay')) return essays.map(({ id }) => id)
    return event === 'new_in_booklist' || event === 'discussion_reply' ? booklists.map(({ id }) => id) : around
  }
  const possible = events.filter((it) => it === 'follower' || it === 'welcome' || placesOf(it).length > 0)
  let age = 0.02
  return Array.from({ length: count }, (_, index) => {
    const event = possible[index % possible.length]!
    age += 0.02 + 0.5 * chance()
    const places = placesOf(event)
    const aboutId = places.length > 0 ? pick(places, chance) : null
    const circle = ownBooks.filter(({ id }) => id === aboutId).flatMap(circleOf)
    const actors = circle.length > 0 ? others.filter(({ id }) => circle.includes(id)) : others
    return {
      id: idOf('notice', `${userId}/${index}`),
      event,
      actorId: withoutActor.includes(event) ? null : pick(actors, chance).id,
      aboutId,
      createdAt: daysAgo(age),
      readAt: index < unread ? null : daysAgo(age * 0.9),
    }
  })
}

import type { Account } from '../accounts'
import { firstOwnBooks } from '../library/own-books'
import { Refusal } from '../refusal'
import type { BookOfFile, ChapterOfFile } from './book-file'

/** A chapter, and when its translations are there, by language. */
export interface Unit extends ChapterOfFile {
  readonly id: string
  readonly translations: Readonly<
    Record<string, { readonly title: string; readonly body: string; readonly readyAt: number }>
  >
}

interface Recipient {
  readonly id: string
  readonly userId: string
  readonly since: string
}

export interface Invite {
  readonly id: string
  readonly token: string
  readonly maxUses: number
  readonly usedCount: number
  readonly expiresAt: string
}

export interface OwnBook extends Omit<BookOfFile, 'chapters'> {
  readonly id: string
  readonly ownerId: string
  readonly format: string
  /** Of the file, so that nobody brings it twice. */
  readonly digest: string
  readonly bytes: number
  readonly units: readonly Unit[]
  /** Rises with each change of what it says of itself. */
  readonly version: number
  readonly updatedAt: string
  readonly isShared: boolean
  readonly recipients: readonly Recipient[]
  readonly invite: Invite | null
}

/** Where somebody stands in a book, as their device has told it. */
export interface Place {
  readonly unit_id: string
  readonly offset: number
  readonly progress_ratio: number
  readonly view_mode: string
  readonly view_locale?: string
  readonly client_updated_at: string
}

interface Change {
  readonly userId: string
  readonly bookId: string
  readonly isGone: boolean
}

/** The books that readers have brought, with whom they share them, and what has changed for whom. */
export class OwnBooks {
  private readonly books = new Map(firstOwnBooks().map((book) => [book.id, book]))
  private readonly places = new Map<string, Place>()
  /** A position in the feed is its length at that moment. */
  private readonly feed: Change[] = []
  /** Accounts that have agreed to the terms of sharing. */
  readonly agreed = new Set<string>()

  get position(): number {
    return this.feed.length
  }

  of = ({ userId }: Account): readonly OwnBook[] =>
    [...this.books.values()].filter((book) => book.ownerId === userId || isRecipient(book, userId))

  /** A book of somebody else is as unknown as one that doesn't exist. */
  required(account: Account, bookId: string): OwnBook {
    const book = this.books.get(bookId)
    if (!book || !this.of(account).includes(book)) throw new Refusal(404, 'personal_library_book_not_found')
    return book
  }

  requiredUnit(account: Account, bookId: string, unitId: string): Unit {
    const unit = this.required(account, bookId).units.find(({ id }) => id === unitId)
    if (!unit) throw new Refusal(404, 'personal_library_unit_not_found')
    return unit
  }

  requiredOwn(account: Account, bookId: string): OwnBook {
    const book = this.required(account, bookId)
    if (book.ownerId !== account.userId) throw new Refusal(403, 'personal_library_owner_only')
    return book
  }

  byInvite = (token: string): OwnBook | null => {
    const now = new Date().toISOString()
    const isOpen = ({ invite }: OwnBook) =>
      invite?.token === token && invite.usedCount < invite.maxUses && invite.expiresAt > now
    return [...this.books.values()].find(isOpen) ?? null
  }

  put(book: OwnBook): OwnBook {
    const former = this.books.get(book.id)
    const kept = { ...book, version: (former?.version ?? 0) + 1, updatedAt: new Date().toISOString() }
    this.books.set(book.id, kept)
    const readers = new Set([former, kept].flatMap((it) => (it ? readersOf(it) : [])))
    for (const userId of readers) this.tell(userId, book.id, !readersOf(kept).includes(userId))
    return kept
  }

  remove(book: OwnBook): void {
    this.books.delete(book.id)
    for (const userId of readersOf(book)) this.tell(userId, book.id, true)
  }

  placeOf = ({ userId }: Account, bookId: string): Place | null => this.places.get(`${userId} ${bookId}`) ?? null

  setPlace({ userId }: Account, bookId: string, place: Place): void {
    this.places.set(`${userId} ${bookId}`, place)
    this.tell(userId, bookId, false)
  }

  /** The last that happened to each book since a position. */
  changesSince({ userId }: Account, position: number): readonly Change[] {
    const own = this.feed.slice(position).filter((change) => change.userId === userId)
    return [...new Map(own.map((change) => [change.bookId, change])).values()]
  }

  private tell = (userId: string, bookId: string, isGone: boolean) => void this.feed.push({ userId, bookId, isGone })
}

const isRecipient = ({ recipients }: OwnBook, userId: string) => recipients.some((it) => it.userId === userId)
const readersOf = ({ ownerId, recipients }: OwnBook) => [ownerId, ...recipients.map(({ userId }) => userId)]

import type { PersonalLibraryBook } from '../../api/own-books/library-book'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { SignalMap } from '../../core/signal-map'
import { asFailure } from '../../platform/failure'
import type { LibraryCatalogue } from './library-catalogue'
import type { PersonalLibraryCache } from './personal-library-cache'

const illustrationsInMemory = 40

/** A cover that did not come is asked for again after this long, in milliseconds. */
const coverPause = 60_000

/**
 * Covers and illustrations of the account's books. They are no public addresses: each is asked for with the token, once for all
 * who show it, and let go with the account.
 */
export class LibraryPictures {
  private readonly api = find(readerLibraryApi)
  private readonly covers = new SignalMap<string, Blob>()
  /** When each cover was last asked for. */
  private readonly asked = new Map<string, number>()
  /** The oldest first. */
  private readonly loads = new Map<string, Promise<Blob>>()

  constructor(
    private readonly catalogue: LibraryCatalogue,
    private readonly cache: PersonalLibraryCache,
  ) {
    catalogue.onForget((bookId) => {
      for (const key of this.loads.keys()) if (bookId === null || key.startsWith(`${bookId}|`)) this.loads.delete(key)
      if (bookId !== null) return
      this.covers.clear()
      this.asked.clear()
    })
  }

  /** Followed like a signal: null until the cover is there, and for a book that has none. */
  coverOf = ({ bookId, coverSha256 }: PersonalLibraryBook): Blob | null => {
    if (!coverSha256) return null
    const key = `${bookId}|${coverSha256}`
    const cover = this.covers.get(key) ?? null
    if (!cover && Date.now() - (this.asked.get(key) ?? 0) > coverPause) {
      this.asked.set(key, Date.now())
      void this.loadCover(key, bookId, coverSha256)
    }
    return cover
  }

  /** The same picture in another unit is not asked for again. */
  loadIllustration = (bookId: string, unitId: string, sha256: string): Promise<Blob> =>
    this.load(bookId, sha256, () => this.api.unitImage(bookId, unitId, sha256))

  /** Brings a picture onto the device, for reading without a network. */
  keepIllustration = async (bookId: string, unitId: string, sha256: string): Promise<void> => {
    await this.read(bookId, sha256, () => this.api.unitImage(bookId, unitId, sha256))
  }

  private async loadCover(key: string, bookId: string, sha256: string): Promise<void> {
    const isCurrent = this.catalogue.guard()
    try {
      const cover = await this.load(bookId, sha256, () => this.api.cover(bookId))
      if (isCurrent()) this.covers.set(key, cover)
    } catch (thrown) {
      developerLog('PersonalLibrarySession', 'A cover did not come', asFailure(thrown))
    }
  }

  private load(bookId: string, sha256: string, ask: () => Promise<Uint8Array>): Promise<Blob> {
    const key = `${bookId}|${sha256}`
    const load = this.loads.get(key) ?? this.read(bookId, sha256, ask)
    this.loads.delete(key)
    this.loads.set(key, load)
    load.catch(() => this.loads.get(key) === load && this.loads.delete(key))
    const [oldest] = this.loads.keys()
    if (this.loads.size > illustrationsInMemory && oldest !== undefined) this.loads.delete(oldest)
    return load
  }

  private async read(bookId: string, sha256: string, ask: () => Promise<Uint8Array>): Promise<Blob> {
    const isCurrent = this.catalogue.guard(bookId)
    const isOwn = this.catalogue.books.peek().get(bookId)?.isOwner === true
    const kept = isOwn ? await this.cache.readPicture(bookId, sha256) : null
    if (kept) return new Blob([kept])
    const bytes = new Uint8Array(await ask())
    if (isOwn && isCurrent()) this.cache.writePicture(bookId, sha256, bytes)
    return new Blob([bytes])
  }
}

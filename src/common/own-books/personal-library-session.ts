import { computed, signal } from '@preact/signals'
import type { PersonalLibraryBook, PersonalLibraryBookDetail } from '../../api/own-books/library-book'
import type { PersonalLibraryCapabilities } from '../../api/own-books/library-capabilities'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { readerLibrarySharingApi } from '../../api/own-books/reader-library-sharing-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { Superseded } from '../../core/latest'
import { find, service } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain, untilGone } from '../../net/sent'
import { asFailure, type Failure } from '../../platform/failure'
import { pageLock, tabLock } from '../../platform/locks'
import { LibraryCatalogue } from './library-catalogue'
import { LibraryImports } from './library-imports'
import { LibraryOffline } from './library-offline'
import { LibraryPictures } from './library-pictures'
import { LibraryPlaces } from './library-places'
import { LibraryUnits } from './library-units'
import { PersonalLibraryCache } from './personal-library-cache'

/** The reader's own books, and those that others share with them: the same on every page. Lives as long as the app. */
export class PersonalLibrarySession {
  private readonly api = find(readerLibraryApi)
  private readonly sharingApi = find(readerLibrarySharingApi)
  private readonly cache = new PersonalLibraryCache()
  readonly catalogue = new LibraryCatalogue(this.cache)
  readonly places = new LibraryPlaces(this.catalogue)
  readonly units: LibraryUnits = new LibraryUnits(
    this.catalogue,
    this.places,
    this.cache,
    (bookId) => void this.offline.refreshCacheStatus(bookId),
  )
  readonly pictures = new LibraryPictures(this.catalogue, this.cache)
  readonly offline = new LibraryOffline(
    this.catalogue,
    this.places,
    this.units,
    this.cache,
    this.pictures,
    fetchingLock(),
  )
  readonly imports = new LibraryImports(this.catalogue, this.units, this.offline)
  /** Under which capabilities the server has refused all the same. New ones are another chance. */
  private readonly commentsRefused = signal<PersonalLibraryCapabilities | null>(null)
  private readonly searchRefused = signal<PersonalLibraryCapabilities | null>(null)

  constructor() {
    const { reset } = this.catalogue
    registerAccountReset({ order: AccountResetOrder.personalLibrarySession, name: 'personalLibrary', reset })
  }

  readonly books = computed(() => [...this.catalogue.books.value.values()].map(this.places.withLocalReading))

  book = (bookId: string): PersonalLibraryBook | null => {
    const book = this.catalogue.books.value.get(bookId)
    return book ? this.places.withLocalReading(book) : null
  }

  readonly isSharingEnabled = computed(() => this.catalogue.capabilities.value?.sharingEnabled === true)

  readonly isSearchEnabled = computed(() => {
    const capabilities = this.catalogue.capabilities.value
    const isOffered = this.api.contractProposalsEnabled && capabilities?.searchEnabled === true
    return isOffered && this.searchRefused.value !== capabilities
  })

  readonly isShareCircleCommentsEnabled = computed(() => {
    const capabilities = this.catalogue.capabilities.value
    const isOffered = this.api.contractProposalsEnabled && capabilities?.commentsEnabled === true
    return isOffered && this.commentsRefused.value !== capabilities
  })

  /**
   * Asks something about a book. Fails with `Superseded` when the account or the book is another by then, which nobody needs to
   * hear of. A refusal that says that the book is gone, or something switched off, shows on every page.
   */
  runBookRequest = async <T>(bookId: string, request: () => Promise<T>): Promise<T> => {
    const isCurrent = this.catalogue.guard(bookId)
    const checkCurrent = () => {
      if (!isCurrent()) throw new Superseded('personal_library_context_changed')
    }
    checkCurrent()
    try {
      const answer = await request()
      checkCurrent()
      return answer
    } catch (thrown) {
      const failure = asFailure(thrown)
      checkCurrent()
      if (!this.catalogue.absorbAccessError(bookId, failure) && failure instanceof BackendApiError) {
        const capabilities = this.catalogue.capabilities.peek()
        if (failure.code === 'personal_library_comments_disabled') this.commentsRefused.value = capabilities
        if (failure.code === 'personal_library_search_disabled') this.searchRefused.value = capabilities
      }
      throw failure
    }
  }

  renameBook = async (bookId: string, title: string): Promise<void> => {
    const book = this.catalogue.books.peek().get(bookId)
    if (book) await this.updateBook(bookId, { title, authorName: book.authorName, sourceLocale: book.sourceLocale })
  }

  updateBook = async (bookId: string, fields: BookFields): Promise<PersonalLibraryBookDetail> => {
    const detail = await this.runBookRequest(bookId, () => this.api.updateBook(bookId, fields))
    // Some servers answer with the book alone.
    if (detail.units.length > 0) this.units.cacheBookDetail(detail)
    else this.catalogue.upsert(detail.book)
    return this.units.detailOf(bookId) ?? detail
  }

  /** Null when it is gone, else why it stays. */
  deleteBook = async (bookId: string): Promise<Failure | null> => {
    const isCurrent = this.catalogue.guard()
    const sent = await sendAgain(untilGone(() => this.api.deleteBook(bookId)))
    if (sent.end !== 'done') {
      if (isCurrent()) this.catalogue.absorbAccessError(bookId, sent.failure)
      return sent.failure
    }
    if (isCurrent()) this.catalogue.remove(bookId)
    return null
  }

  acceptShareInvite = async (token: string): Promise<PersonalLibraryBookDetail> => {
    const isCurrent = this.catalogue.guard()
    const detail = await this.sharingApi.acceptShareInvite(token)
    if (!isCurrent()) throw new Superseded('personal_library_context_changed')
    this.units.cacheBookDetail(detail, false)
    return detail
  }
}

interface BookFields {
  readonly title: string
  readonly authorName: string
  readonly sourceLocale: string | null
}

/** Pages that came over an unsafe connection can't ask other tabs. */
const fetchingLock = () => (globalThis.navigator?.locks ? tabLock('varnel.own_books') : pageLock())

export const personalLibrarySession = service('PersonalLibrarySession', () => new PersonalLibrarySession())

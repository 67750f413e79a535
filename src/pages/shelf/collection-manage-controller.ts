import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreBooklist, ExploreCatalogCategory } from '../../api/explore/explore-lists'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { unlessSame, withOwnList, withOwnText } from '../../common/booklists/own-changes'
import { BooklistDetailArgs, type CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { Sending } from '../../common/sending/sending'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelCollectionManagePageText } from '../../text/groups/shelf/collection-manage-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** A work as far as the page shows it; the shelf and the booklist both have that. */
export interface ManagedBook {
  readonly workId: string
  readonly title: string
  readonly author: string
  readonly coverUrl: string | null
}

const mostTags = 12
export const longestBooklistTitle = 100

interface Wishes {
  readonly title: string
  readonly description: string
  readonly tags: readonly string[]
  readonly workIds: readonly string[]
}

/** Makes a booklist from the books on the reader's shelf, or changes one. */
export class CollectionManageController extends PageController {
  private readonly collectionApi = find(readerCollectionApi)
  readonly shelf = find(bookshelfSession)
  /** Null while it is being made. */
  readonly collectionId: string | null
  /** Opened for an empty booklist: the book that is picked is saved at once. */
  readonly picksFirstBook: boolean
  readonly title = signal('')
  readonly description = signal('')
  private readonly listed = signal<readonly ManagedBook[]>([])
  /** Taken out, but in sight until the booklist is saved. */
  private readonly removed = new SignalSet<string>()
  private before: Wishes = { title: '', description: '', tags: [], workIds: [] }
  private readonly genreList = signal<readonly ExploreCatalogCategory[]>([])
  private readonly tags = signal<readonly string[]>([])
  private readonly sending: Sending<Wishes, string>
  private readonly loaded = signal(false)
  private readonly loads = this.latest()
  private readonly genreLoads = this.latest()

  constructor(args?: CollectionManageArgs) {
    super()
    this.collectionId = args?.collectionId || null
    this.picksFirstBook = this.collectionId !== null && args?.pickFirstBook === true
    this.sending = this.collectionId ? this.updating(this.collectionId) : this.creating()
    void this.shelf.ensureLoaded()
    if (this.collectionId) void this.load()
  }

  /** The works of the booklist, in its order, with those that were taken out just now. */
  get books(): ReadonlySignal<readonly ManagedBook[]> {
    return this.listed
  }

  get isSaving(): ReadonlySignal<boolean> {
    return this.sending.isBusy
  }

  override hasChanges(): boolean {
    return !this.isLoading.peek() && JSON.stringify(this.wishes) !== JSON.stringify(this.before)
  }

  /** Empty where the server's catalogue has none to choose from. */
  get genres(): ReadonlySignal<readonly ExploreCatalogCategory[]> {
    return this.genreList
  }

  get failure() {
    return this.loads.failure
  }

  readonly isLoading = computed(() => this.collectionId !== null && !this.loaded.value)
  readonly canSave = computed(() => {
    const title = this.title.value
    const isFit = title === this.before.title || ContentTextLimits.fits(title, longestBooklistTitle)
    return !this.isSaving.value && !this.isLoading.value && title.trim() !== '' && isFit
  })

  readonly chosen = computed(() => this.listed.value.filter(({ workId }) => !this.removed.has(workId)))

  isChosen = (workId: string): boolean => this.chosen.value.some((book) => book.workId === workId)
  isGenre = (key: string): boolean => this.tags.value.includes(key)

  load = (): Promise<void> =>
    this.loads.run(
      // What is kept may be older than what the reader is about to change.
      () => this.collectionApi.detail(this.collectionId ?? '').ask(),
      ({ title, description, books, tags }) => {
        this.title.value = title
        this.description.value = description
        this.listed.value = books
        this.removed.clear()
        this.tags.value = tags
        this.before = this.wishes
        this.loaded.value = true
        void this.genreLoads.show(find(exploreApi).catalogCategories(), ({ items, lengthFilters }) => {
          this.genreList.value = lengthFilters ? items : []
        })
      },
    )

  toggleBook = (book: ManagedBook): void => {
    const { workId } = book
    if (this.listed.peek().some((other) => other.workId === workId)) this.removed.toggle(workId)
    else this.listed.value = [...this.listed.peek(), book]
  }

  /** One place up or down. */
  moveBook = (place: number, step: 1 | -1): void => {
    const books = this.listed.peek()
    const book = books[place]
    if (book && books[place + step]) this.listed.value = books.toSpliced(place, 1).toSpliced(place + step, 0, book)
  }

  /** Tags that are no genre stay as they are, and count as well. */
  toggleGenre = (key: string): void => {
    const tags = this.tags.peek()
    if (this.isSaving.peek() || (!tags.includes(key) && tags.length >= mostTags)) return
    this.tags.value = tags.includes(key) ? tags.filter((tag) => tag !== key) : [...tags, key]
  }

  /** Adds the book and closes the page; the booklist stays as it was when the server refuses. */
  pickFirst = async (book: ManagedBook): Promise<void> => {
    if (!this.canSave.peek()) return
    if (!this.isChosen(book.workId)) this.toggleBook(book)
    if (!(await this.save())) this.toggleBook(book)
  }

  /** Closes the page, or leads from it to the new booklist. */
  save = async (): Promise<boolean> => {
    if (!this.canSave.peek()) return false
    const sent = await this.sending.run(this.wishes)
    const { words } = this.sending
    if (words && !this.isClosed) VarnelToast.show(words)
    if (sent?.end !== 'done') return false
    this.before = this.wishes
    if (this.collectionId) {
      VarnelToast.show(textNow(VarnelCollectionManagePageText).saved)
      navigator.closePageOf(this, true)
      return true
    }
    find(myCollectionsSession).markCreated()
    // The reader may have gone on to another page by now.
    const isInSight = navigator.top.peek()?.controller === this
    if (sent.answer && isInSight) void navigator.replace('/booklist-detail', new BooklistDetailArgs(sent.answer))
    else navigator.closePageOf(this)
    return true
  }

  private get wishes(): Wishes {
    return {
      title: this.title.peek().trim(),
      description: this.description.peek().trim(),
      tags: this.tags.peek(),
      workIds: this.chosen.peek().map(({ workId }) => workId),
    }
  }

  /** Others may keep the booklist as well: only what this reader has changed goes into what they have made of it. */
  private updating(collectionId: string): Sending<Wishes, string> {
    const sent: Wishes[] = []
    const send = async (wishes: Wishes) => {
      sent.push(wishes)
      const own = [this.before, ...sent]
      const detail = await this.collectionApi.detail(collectionId).askServer()
      const theirs = { ...detail, workIds: detail.books.map(({ workId }) => workId) }
      await this.collectionApi.update(collectionId, {
        title: withOwnText(own, theirs, 'title'),
        description: withOwnText(own, theirs, 'description'),
        tags: unlessSame(withOwnList(own, theirs, 'tags'), theirs.tags),
        workIds: withOwnList(own, theirs, 'workIds'),
      })
      return collectionId
    }
    const failed = () => textNow(VarnelCollectionManagePageText).saveFailed
    return new Sending('CollectionManageController', { send, failed })
  }

  private creating(): Sending<Wishes, string> {
    const api = find(readerBooklistApi)
    const own = async () => (await api.myBooklists().askServer()).items
    /** Those that were there before; null as long as nothing has left. */
    let known: ReadonlySet<string> | null = null
    /** It was there after all; what the reader has changed since goes into it. */
    let found: string | undefined
    return new Sending<Wishes, string>('CollectionManageController', {
      send: async ({ title, description, workIds }) => {
        if (found) {
          await this.collectionApi.update(found, { title, description, workIds })
          return found
        }
        known ??= new Set((await own()).map(({ collectionId }) => collectionId))
        return (await api.create(title, description, workIds)).collectionId
      },
      find: async ({ title }) => {
        if (!known || found) return null
        const isIt = (it: ExploreBooklist) => !known?.has(it.collectionId) && it.title === title
        found = (await own()).find(isIt)?.collectionId
        return found ?? null
      },
      failed: () => textNow(VarnelCollectionManagePageText).createFailed,
    })
  }
}

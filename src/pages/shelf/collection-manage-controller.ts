import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreCatalogCategory } from '../../api/explore/explore-lists'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { BooklistDetailArgs, type CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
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
  private readonly chosen = signal<readonly ManagedBook[]>([])
  private readonly genreList = signal<readonly ExploreCatalogCategory[]>([])
  private readonly tags = signal<readonly string[]>([])
  private hasChangedTags = false
  readonly isSaving = signal(false)
  private readonly loaded = signal(false)
  private readonly loads = this.latest()
  private readonly genreLoads = this.latest()

  constructor(args?: CollectionManageArgs) {
    super()
    this.collectionId = args?.collectionId || null
    this.picksFirstBook = this.collectionId !== null && args?.pickFirstBook === true
    void this.shelf.ensureLoaded()
    if (this.collectionId) void this.load()
  }

  /** The works of the booklist, in its order. */
  get books(): ReadonlySignal<readonly ManagedBook[]> {
    return this.chosen
  }

  /** Empty where the server's catalogue has none to choose from. */
  get genres(): ReadonlySignal<readonly ExploreCatalogCategory[]> {
    return this.genreList
  }

  get failure() {
    return this.loads.failure
  }

  readonly isLoading = computed(() => this.collectionId !== null && !this.loaded.value)
  readonly canSave = computed(() => !this.isSaving.value && !this.isLoading.value && this.title.value.trim() !== '')

  isChosen = (workId: string): boolean => this.chosen.value.some((book) => book.workId === workId)
  isGenre = (key: string): boolean => this.tags.value.includes(key)

  load = (): Promise<void> =>
    this.loads.run(
      // What is kept may be older than what the reader is about to change.
      () => this.collectionApi.detail(this.collectionId ?? '').ask(),
      ({ title, description, books, tags }) => {
        this.title.value = title
        this.description.value = description
        this.chosen.value = books
        this.tags.value = tags
        this.loaded.value = true
        void this.genreLoads.show(find(exploreApi).catalogCategories(), ({ items, lengthFilters }) => {
          this.genreList.value = lengthFilters ? items : []
        })
      },
    )

  toggleBook = (book: ManagedBook): void => {
    const { workId } = book
    const others = this.chosen.peek().filter((other) => other.workId !== workId)
    this.chosen.value = others.length < this.chosen.peek().length ? others : [...others, book]
  }

  /** One place up or down. */
  moveBook = (place: number, step: 1 | -1): void => {
    const books = this.chosen.peek()
    const book = books[place]
    if (book && books[place + step]) this.chosen.value = books.toSpliced(place, 1).toSpliced(place + step, 0, book)
  }

  /** Tags that are no genre stay as they are, and count as well. */
  toggleGenre = (key: string): void => {
    const tags = this.tags.peek()
    if (this.isSaving.peek() || (!tags.includes(key) && tags.length >= mostTags)) return
    this.tags.value = tags.includes(key) ? tags.filter((tag) => tag !== key) : [...tags, key]
    this.hasChangedTags = true
  }

  /** Adds the book and closes the page; the booklist stays as it was when the server refuses. */
  pickFirst = async (book: ManagedBook): Promise<void> => {
    if (!this.canSave.peek()) return
    const before = this.chosen.peek()
    if (!this.isChosen(book.workId)) this.toggleBook(book)
    if (!(await this.save())) this.chosen.value = before
  }

  /** Closes the page, or leads from it to the new booklist. */
  save = async (): Promise<boolean> => {
    if (!this.canSave.peek()) return false
    const text = textNow(VarnelCollectionManagePageText)
    this.isSaving.value = true
    try {
      if (this.collectionId) await this.update(this.collectionId)
      else await this.create()
      return true
    } catch (thrown) {
      developerLog('CollectionManageController', this.collectionId ? '保存文集失败' : '创建文集失败', asFailure(thrown))
      if (!this.isClosed) VarnelToast.show(this.collectionId ? text.saveFailed : text.createFailed)
      return false
    } finally {
      this.isSaving.value = false
    }
  }

  private async update(collectionId: string): Promise<void> {
    await this.collectionApi.update(collectionId, {
      title: this.title.peek().trim(),
      description: this.description.peek().trim(),
      tags: this.hasChangedTags ? this.tags.peek() : undefined,
      workIds: this.chosen.peek().map(({ workId }) => workId),
    })
    VarnelToast.show(textNow(VarnelCollectionManagePageText).saved)
    navigator.closePageOf(this, true)
  }

  private async create(): Promise<void> {
    const workIds = this.chosen.peek().map(({ workId }) => workId)
    const title = this.title.peek().trim()
    const { collectionId } = await find(readerBooklistApi).create(title, this.description.peek().trim(), workIds)
    find(myCollectionsSession).markCreated()
    // The reader may have gone on to another page by now.
    if (navigator.top.peek()?.controller !== this) navigator.closePageOf(this)
    else if (collectionId) void navigator.replace('/booklist-detail', new BooklistDetailArgs(collectionId))
    else navigator.closePageOf(this)
  }
}

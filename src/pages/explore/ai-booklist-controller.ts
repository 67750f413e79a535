import { signal } from '@preact/signals'
import { collectionGenerationApi } from '../../api/collections/collection-generation-api'
import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreCatalogCategory, ExploreWorkCard } from '../../api/explore/explore-lists'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { Behavior } from '../../core/behavior'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { presentAccount, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import { type Failure, ignoreFailure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { BooklistGeneration, openRun, said, serverWords, statusOf } from './booklist-generation'
import { GenerationForm } from './generation-form'

/** Lets the server put a booklist together from the reader's own words, and keeps it for them. */
export class AiBooklistController extends PageController {
  private readonly exploreApi = find(exploreApi)
  private readonly storage = find(localStorageService)
  private readonly saved = signal<{ readonly runId: string; readonly collectionId: string } | null>(null)
  readonly form = new GenerationForm()
  readonly generation = new BooklistGeneration(this.form, this)
  readonly isSaving = signal(false)
  readonly saveFailure = signal<VarnelInlineError | null>(null)
  /** To choose from; null until they are loaded. */
  readonly genres = signal<readonly ExploreCatalogCategory[] | null>(null)
  readonly genreLoads = this.latest()
  readonly works = signal<readonly ExploreWorkCard[] | null>(null)
  readonly workLoads = this.latest()

  constructor(private readonly firstPrompt: string) {
    super()
    if (firstPrompt) this.form.prompt.value = firstPrompt
    this.onClose(this.form.close)
    this.watch(presentAccount, this.generation.forget)
  }

  protected override onReady(): void {
    void (this.firstPrompt.trim() ? this.generate() : this.generation.resume())
  }

  get isBusy(): boolean {
    return this.generation.isBusy.value || this.isSaving.value
  }

  get canGenerate(): boolean {
    return !this.isBusy && (this.form.prompt.value.trim() !== '' || this.generation.run.value !== null)
  }

  /** The booklist that was made of what is shown. */
  get savedId(): string | null {
    const saved = this.saved.value
    return saved && saved.runId === this.generation.run.value?.runId ? saved.collectionId : null
  }

  get canSave(): boolean {
    const { draft, run } = this.generation
    const hasBooks = (draft.value?.books.length ?? 0) > 0
    return !this.isBusy && this.savedId === null && hasBooks && run.value?.isReady === true
  }

  loadGenres = () =>
    this.genreLoads.show(this.exploreApi.catalogCategories(), ({ items }) => {
      this.genres.value = items
    })

  loadWorks = () =>
    this.workLoads.show(this.exploreApi.search({ limit: 12 }), ({ items }) => {
      this.works.value = items
    })

  generate = async (): Promise<void> => {
    if (!this.canGenerate) return
    this.saveFailure.value = null
    await this.generation.generate()
  }

  /** After a run from which no way leads on. */
  startNew = (): Promise<void> => {
    this.generation.forget()
    this.storage.writeRecord(openRun, null)
    return this.generate()
  }

  /** After a failure that left no books to show. */
  retry = (): Promise<void> => {
    const { isOver, hasOpenRun, resume } = this.generation
    if (isOver) return this.startNew()
    return hasOpenRun ? resume() : this.generate()
  }

  save = async (): Promise<void> => {
    const run = this.generation.run.peek()
    if (!this.canSave || !run) return
    const [isCurrent, isSameReader] = [this.generation.guard(), sameAccount()]
    const saveKey = this.storage.readRecord(openRun).saveKey ?? newIdempotencyKey()
    this.storage.writeRecord(openRun, { runId: run.runId, saveKey })
    this.isSaving.value = true
    this.saveFailure.value = null
    const sent = await sendAgain(() => find(collectionGenerationApi).save(run.runId, saveKey))
    this.isSaving.value = false
    if (!isSameReader()) return
    if (sent.end === 'done') {
      this.storage.writeRecord(openRun, null)
      this.saved.value = { runId: run.runId, collectionId: sent.answer }
      find(myCollectionsSession).markCreated()
      Behavior.track('ai_collection_save', { properties: { item_count: run.workIds.length } })
      void this.showSaved(sent.answer, isCurrent)
    } else if (!isCurrent()) return
    else if (sent.end === 'refused') this.failToSave(sent.failure)
    else this.saveFailure.value = () => textNow(VarnelSendingText).unsure
  }

  openSaved = (): void => {
    if (this.savedId) void navigator.push('/booklist-detail', new BooklistDetailArgs(this.savedId))
  }

  private failToSave(failure: Failure): void {
    this.saveFailure.value = serverWords(failure) ?? said((text) => text.saveFailed)
    if (statusOf(failure) === 410) this.generation.fail(failure)
    if (failure instanceof BackendApiError && failure.code === 'generation_candidate_stale') {
      this.generation.end('failed_retryable')
      this.saveFailure.value = said((text) => text.candidateStale)
    }
  }

  /** The server may have kept less than it proposed. The list is saved, whether or not this can be shown. */
  private async showSaved(collectionId: string, isCurrent: () => boolean): Promise<void> {
    const { draft } = this.generation
    const saved = await find(readerCollectionApi).detail(collectionId).ask(isCurrent).catch(ignoreFailure)
    const shown = draft.peek()
    if (!saved || !shown || !isCurrent()) return
    const kept = new Set(saved.books.map(({ workId }) => workId))
    draft.value = { ...shown, title: saved.title, books: shown.books.filter(({ workId }) => kept.has(workId)) }
  }
}

import { computed, signal } from '@preact/signals'
import type { AuthorImportChapter, AuthorImportSession } from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import { isBookGone } from '../../common/authoring/append-pending-book'
import { pickAuthorBook } from '../../common/authoring/pick-author-book'
import { jsonTrimmedOrNull } from '../../core/json'
import { trimmedTexts } from '../../core/model'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import type { VarnelInlineError } from '../../text/inline-error'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { ImportedChapterPreview } from './imported-chapter-preview'
import { type PublishCore, say } from './publish-core'

/** One comes with the work, the others in one go after it. */
export const mostBookChapters = 201

/** A book file that becomes the new work: the server takes it apart, the author leaves out what isn't wanted. */
export class ImportedBook {
  private readonly imports = find(authorImportApi)
  readonly session = signal<AuthorImportSession | null>(null)
  readonly chapters = signal<readonly AuthorImportChapter[]>([])
  readonly fileName = signal<string | null>(null)
  readonly isLoading = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  readonly excluded = new SignalSet<string>()
  /** Known from the draft, and not here yet. */
  private readonly pendingId = signal<string | null>(null)
  /** The server has forgotten it. */
  private readonly isGone = signal(false)
  readonly preview: ImportedChapterPreview
  private loads = 0

  constructor(
    private readonly core: PublishCore,
    /** What the book says of itself. */
    private readonly onParsed: (session: AuthorImportSession) => void,
    private readonly isOffered: () => boolean,
  ) {
    this.preview = new ImportedChapterPreview(core, this.session, () => this.selected.peek())
    core.keep({
      write: () => ({
        book_session: this.session.value?.sessionId ?? this.pendingId.value,
        book_file: this.fileName.value,
        book_excluded: this.excluded.all,
      }),
      read: (release) => {
        this.clear()
        this.fileName.value = jsonTrimmedOrNull(release, 'book_file')
        for (const id of trimmedTexts('book_excluded')(release)) this.excluded.add(id)
        this.pendingId.value = jsonTrimmedOrNull(release, 'book_session')
      },
    })
  }

  readonly selected = computed(() =>
    this.chapters.value.filter(({ chapterDraftId }) => !this.excluded.has(chapterDraftId)),
  )
  readonly isReady = computed(() => this.session.value?.isReady === true && this.chapters.value.length > 0)
  readonly wordCount = computed(() => this.selected.value.reduce((sum, { displayCount }) => sum + displayCount, 0))

  readonly languageLabel = computed(() => {
    const tag = this.session.value?.suggestedLanguage.trim()
    const language = VarnelSupportedLanguage.fromLocale(tag)
    return language ? VarnelSupportedLanguage.label(language) : tag || null
  })

  /** What keeps the book from being published. */
  readonly problem = computed((): VarnelInlineError | null => {
    if (!this.isOffered()) return say((text) => text.bookImportUnavailable)
    if (this.isLoading.value) return say((text) => text.bookParsing)
    if (!this.isReady.value) return say((text) => text.bookFileRequired)
    const { length } = this.selected.value
    if (length === 0) return say((text) => text.bookChapterRequired)
    return length > mostBookChapters ? say((text) => text.bookTooManyChapters({ max: mostBookChapters })) : null
  })

  /** It may still come. */
  readonly isAwaited = computed(() => this.pendingId.value !== null && !this.isGone.value)
  /** The draft is of a book that has to be chosen again. */
  readonly isLost = computed(() => this.pendingId.value !== null && this.isGone.value)

  toggle = (chapterDraftId: string): void => {
    if (!this.core.isClosed.peek()) this.excluded.toggle(chapterDraftId)
  }

  /** The book that is there already stays when the new one can't be read. */
  pick = async (): Promise<void> => {
    if (this.isLoading.peek() || this.core.isClosed.peek() || !this.isOffered()) return
    await this.load(
      async (isCurrent) => {
        const picked = await pickAuthorBook(isCurrent, {
          onChosen: () => {
            this.isLoading.value = true
          },
        })
        if (!picked || !isCurrent()) return
        this.clear()
        this.fileName.value = picked.fileName
        this.session.value = picked.session
        this.chapters.value = picked.chapters
        this.onParsed(picked.session)
      },
      say((text) => text.bookParseFailed),
    )
  }

  /** The one of an earlier day, once it is known that books can be brought in. */
  resume = async (): Promise<void> => {
    const id = this.pendingId.peek()
    if (!id || !this.isAwaited.peek() || this.isLoading.peek() || !this.isOffered()) return
    this.isLoading.value = true
    await this.load(
      async (isCurrent) => {
        const session = await this.imports.session(id).ask(isCurrent)
        const chapters = session.isReady ? await this.imports.chapters(id, isCurrent) : []
        if (!isCurrent()) return
        // A short book has none left once its first chapter has become a work.
        const isSpent = session.isReady && session.targetWorkId !== null
        if (chapters.length === 0 && !isSpent) {
          throw new BackendApiError({ httpStatus: 410, code: 'session_not_ready', message: '' })
        }
        this.session.value = session
        this.chapters.value = chapters
        this.pendingId.value = null
      },
      say((text) => text.bookSessionExpired),
    )
  }

  private async load(work: (isCurrent: () => boolean) => Promise<void>, failed: VarnelInlineError): Promise<void> {
    const load = ++this.loads
    const isCurrent = () => load === this.loads && this.core.isCurrent()
    this.error.value = null
    try {
      await work(isCurrent)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      const isGone = isBookGone(failure)
      const isOfAccount = failure instanceof BackendApiError && failure.isSessionExpired
      if (!isOfAccount) this.error.value = isGone ? failed : backendMessageOr(failure, '') || failed
      if (isGone) this.isGone.value = true
    } finally {
      if (isCurrent()) this.isLoading.value = false
    }
  }

  private clear(): void {
    this.session.value = null
    this.chapters.value = []
    this.fileName.value = null
    this.excluded.clear()
    this.pendingId.value = null
    this.isGone.value = false
    this.preview.clear()
  }
}

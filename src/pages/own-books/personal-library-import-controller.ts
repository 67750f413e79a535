/*
 * Takes a file from the reader and follows it until it is a book. chooseFile checks the file and
 * gives it to the library's imports, which own both the upload and the import; the page only
 * remembers which of them it shows. First upload is set, then, when a session is known, current
 * takes over, and a committed import opens the book in place of the page. On closing, what has
 * ended is cleared from the library and what still runs is left alone.
 */
import { computed, signal } from '@preact/signals'
import { type BookUpload, formatOf } from '../../common/own-books/book-upload'
import { duplicateOf } from '../../common/own-books/import-trouble'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { PersonalLibraryBookArgs, type PersonalLibraryImportArgs } from '../../common/route-arguments/own-books-routes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { pickFile } from '../../platform/pick-file'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** For servers that haven't said what they read. */
const usualFormats = ['txt', 'md', 'epub', 'mobi']

/** Where a reader brings a book file. The import belongs to the library: it goes on without the page. */
export class PersonalLibraryImportController extends PageController {
  private readonly library = find(personalLibrarySession)
  private readonly imports = this.library.imports
  /**
   * Starts with the library's own upload, so a page opened while a file is being sent shows it.
   */
  private readonly shownUpload = signal<BookUpload | null>(this.imports.upload.peek())
  private readonly openedId = signal<string | null>(null)
  /** The device has let the reader choose a file that the server wouldn't take. */
  readonly isRejected = signal(false)
  readonly isCancelling = signal(false)

  constructor(args?: PersonalLibraryImportArgs) {
    super()
    // A page opened for a certain session shows that import and not the upload that happens to be
    // in the library.
    if (args) {
      this.openedId.value = args.sessionId
      this.shownUpload.value = null
      this.imports.follow(args.sessionId)
    }
    this.watch(() => this.current.value?.status === 'committed', this.openNewBook)
    this.onClose(this.forgetEnded)
  }

  protected override onReady(): void {
    void this.library.catalogue.loadCapabilities()
    // The import may have been committed before this page opened. openNewBook checks the status
    // itself, so the call does nothing for one still under way.
    this.openNewBook()
  }

  /**
   * Hidden once its import is known, so the page never has both to show.
   */
  readonly upload = computed(() => (this.current.value ? null : this.shownUpload.value))

  readonly current = computed(() => {
    // An upload has no session id at first, and current stays null until it gets one. openedId
    // serves a page opened for a session, which has no upload.
    const sessionId = this.shownUpload.value?.sessionId.value ?? this.openedId.value
    return sessionId ? this.imports.importOf(sessionId) : null
  })

  get capabilities() {
    return this.library.catalogue.capabilities
  }

  readonly formats = computed(() => {
    const formats = this.capabilities.value?.formats ?? []
    return formats.length > 0 ? formats : usualFormats
  })

  /** The book that was made of the same file before. */
  readonly duplicateOf = computed(
    () => this.upload.value?.duplicateOf.value ?? duplicateOf(this.current.value?.refusal ?? null),
  )

  chooseFile = async (): Promise<void> => {
    const file = await pickFile(this.formats.peek())
    // The picker may have been dismissed, or the page closed or an upload begun while it was open.
    // What is on show is cleared only after this, so a dismissed picker changes nothing.
    if (!file || this.isClosed || this.upload.peek()?.isBusy.peek()) return
    this.startAnew()
    const limit = this.capabilities.peek()?.maxFileBytes ?? 0
    // A limit of 0 stands for none known. With a limit of 1000 a file of 1000 bytes passes and one
    // of 1001 doesn't.
    const isTooLarge = limit > 0 && file.size > limit
    this.isRejected.value = !this.formats.peek().includes(formatOf(file)) || file.size === 0 || isTooLarge
    if (!this.isRejected.peek()) this.shownUpload.value = this.imports.sendFile(file)
  }

  retryUpload = (): void => {
    const upload = this.upload.peek()
    if (upload) void this.imports.retryUpload(upload)
  }

  retryCommit = (): void => {
    const current = this.current.peek()
    if (current) void this.imports.commitImport(current.sessionId)
  }

  cancel = async (): Promise<void> => {
    const sessionId = this.current.peek()?.sessionId
    if (!sessionId || this.isCancelling.peek()) return
    this.isCancelling.value = true
    const sent = await this.imports.cancelImport(sessionId)
    this.isCancelling.value = false
    // If the server didn't cancel, the import stays on show and can be cancelled again.
    if (sent.end === 'done') this.startAnew()
    else VarnelToast.show(backendMessageOr(sent.failure, textNow(PersonalLibraryText).actionFailed))
  }

  openDuplicate = (): void => {
    const bookId = this.duplicateOf.peek()
    if (bookId) this.openBook(bookId)
  }

  startAnew = (): void => {
    // Must come first: it reads current and upload, which the lines below empty.
    this.forgetEnded()
    this.isRejected.value = false
    this.shownUpload.value = null
    this.openedId.value = null
  }

  private openNewBook = (): void => {
    const { status, committedBookId } = this.current.peek() ?? {}
    if (status === 'committed' && committedBookId) this.openBook(committedBookId)
  }

  /**
   * On top, the page is replaced, so the way back from the book doesn't lead here. Beneath another
   * page it just closes, and the book isn't opened.
   */
  private openBook(bookId: string): void {
    // Something may have been opened over this page meanwhile.
    if (navigator.topPage.peek()?.controller !== this) navigator.closePageOf(this)
    else void navigator.replace('/shelf/personal-library/book', new PersonalLibraryBookArgs(bookId))
  }

  /** The reader has seen here how it ended. */
  private forgetEnded = (): void => {
    const current = this.current.peek()
    if (current && ['failed', 'expired', 'cancelled', 'committed'].includes(current.status)) {
      this.imports.dropImport(current.sessionId)
    }
    // An upload still being sent is kept for the next page. Once it has become an import, upload
    // is null here, and the library's upload is forgotten even if the import goes on.
    if (!this.upload.peek()?.isBusy.peek()) this.imports.forgetUpload()
  }
}

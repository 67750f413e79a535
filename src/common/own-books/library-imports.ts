import { computed, signal } from '@preact/signals'
import { PersonalLibraryImport } from '../../api/own-books/library-import'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { type Sent, sendAgain, untilGone } from '../../net/sent'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { asFailure, type Failure } from '../../platform/failure'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { BookUpload } from './book-upload'
import { duplicateOf, type KnownImport } from './import-trouble'
import { isLibraryOff, type LibraryCatalogue, logLibraryFailure } from './library-catalogue'
import type { LibraryOffline } from './library-offline'
import type { LibraryUnits } from './library-units'

type Known = ReadonlyMap<string, KnownImport>

const running: readonly unknown[] = ['queued', 'parsing', 'ready']
/** The server goes on with these by itself. "unknown" also stands for one of which nothing has been heard yet. */
const awaited: readonly unknown[] = ['queued', 'parsing', 'unknown']

/** Between two questions how far the files are, in milliseconds. */
const pollInterval = 3000

/**
 * Files on their way to becoming books. They get there by themselves, whichever page is open: sent, read by the server, and
 * taken into the library as soon as they are ready.
 */
export class LibraryImports {
  private readonly api = find(readerLibraryApi)
  private readonly known = signal<Known>(new Map())
  private readonly sending = signal<BookUpload | null>(null)
  private readonly committing = new Set<string>()
  private isInFront = true
  private isAsking = false
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly catalogue: LibraryCatalogue,
    private readonly units: LibraryUnits,
    private readonly offline: LibraryOffline,
  ) {
    catalogue.onForget((bookId) => {
      if (bookId !== null) return
      this.known.value = new Map()
      this.sending.value = null
      this.committing.clear()
      this.isAsking = false
      clearTimeout(this.timer)
    })
    const inFront = (isInFront: boolean) => () => {
      this.isInFront = isInFront
      if (isInFront) void this.askForAll()
      else clearTimeout(this.timer)
    }
    listenToLifecycle({ paused: inFront(false), resumed: inFront(true) })
  }

  /** Those that are under way, in the server's order, and those that have failed until the reader has seen it. */
  readonly imports = computed(() =>
    [...this.known.value.values()].filter(({ status }) => running.includes(status) || status === 'failed'),
  )

  /** Followed like a signal, also after its end. */
  importOf = (sessionId: string): KnownImport | null => this.known.value.get(sessionId) ?? null

  /** The last file that was sent, until the server has it or the reader has let it go. */
  readonly upload = computed(() => (this.sending.value?.sessionId.value ? null : this.sending.value))

  /** Sends a file. It goes on while the reader is elsewhere in the app; what becomes of it, the upload tells. */
  sendFile = (file: File): BookUpload => {
    const upload = new BookUpload(file)
    this.sending.value = upload
    void this.retryUpload(upload)
    return upload
  }

  retryUpload = async (upload: BookUpload): Promise<void> => {
    const isCurrent = this.catalogue.guard()
    const sent = await upload.run()
    if (!sent || !isCurrent()) return
    if (sent.end === 'done') await this.take(sent.answer)
    else if (isLibraryOff(sent.failure)) this.catalogue.disable()
  }

  forgetUpload = (): void => {
    this.sending.value = null
  }

  /** Lists those under way, and makes a book of each that is ready. Never fails: the next refresh tries again. */
  loadImports = async (): Promise<void> => {
    if (!this.catalogue.isEnabled.peek() || isGuest()) return
    const isCurrent = this.catalogue.guard()
    const earlier = this.imports.peek()
    try {
      const listed = (await this.api.imports().ask()).filter(({ status }) => running.includes(status))
      for (const it of listed) if (isCurrent()) await this.take(it)
      // It has ended meanwhile, perhaps on another device.
      for (const { sessionId, status } of earlier) {
        const hasEnded = running.includes(status) && !listed.some((it) => it.sessionId === sessionId)
        if (hasEnded && isCurrent()) await this.askFor(sessionId)
      }
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isCurrent()) logLibraryFailure('imports', failure)
    }
  }

  /** Asks for one that somebody has opened by its id. */
  follow = (sessionId: string): void => {
    if (this.known.peek().has(sessionId)) return
    this.put({ ...PersonalLibraryImport({ session_id: sessionId }), refusal: null })
    void this.askFor(sessionId)
  }

  /** Makes a book of an import that is ready. May be sent again: its key is that of the import. */
  commitImport = async (sessionId: string): Promise<void> => {
    const ready = this.known.peek().get(sessionId)
    if (ready?.status !== 'ready' || this.committing.has(sessionId)) return
    this.committing.add(sessionId)
    this.put({ ...ready, refusal: null })
    const isCurrent = this.catalogue.guard()
    const { defaultTitle: title, suggestedAuthor: authorName } = ready
    const commit = (sourceLocale: string | null, key = `commit-${sessionId}`) =>
      sendAgain(() => this.api.commitImport(sessionId, { title, authorName, sourceLocale }, key))
    const likely = commitLocale(ready)
    // What the server has found counts, also where we have no name for that language.
    let sent = await commit(ready.detectionStatus === 'detected' ? null : likely)
    if (likely && isLanguageMissing(sent)) sent = await commit(likely, `commit-${sessionId}-${likely}`)
    if (!isCurrent()) return
    this.committing.delete(sessionId)
    if (sent.end === 'done') {
      const { bookId } = sent.answer.book
      this.units.cacheBookDetail(sent.answer)
      this.offline.prioritizeBook(bookId)
      this.put({ ...ready, status: 'committed', committedBookId: bookId })
      // The device keeps only a catalogue that is whole.
      void this.catalogue.sync()
    } else await this.explain(ready, sent.failure)
  }

  /** Done also when the server knows it no more. */
  cancelImport = async (sessionId: string): Promise<Sent<void>> => {
    const sent = await sendAgain(untilGone(() => this.api.cancelImport(sessionId)))
    if (sent.end === 'done') this.dropImport(sessionId)
    return sent
  }

  /** The reader knows how it ended. */
  dropImport = (sessionId: string): void => {
    const known = new Map(this.known.peek())
    known.delete(sessionId)
    this.known.value = known
  }

  private async take(it: PersonalLibraryImport): Promise<void> {
    // A refusal stands until the reader or the next listing tries again.
    this.put({ ...it, refusal: this.known.peek().get(it.sessionId)?.refusal ?? null })
    if (it.status === 'ready') await this.commitImport(it.sessionId)
    // Made on another device.
    const isNewBook = it.committedBookId !== null && !this.catalogue.books.peek().has(it.committedBookId)
    if (isNewBook) await this.catalogue.sync()
  }

  private async explain(ready: KnownImport, failure: Failure): Promise<void> {
    logLibraryFailure('commit', failure)
    const code = failure instanceof BackendApiError ? failure.code : ''
    if (isLibraryOff(failure)) this.catalogue.disable()
    else if (code === 'personal_library_import_already_committed') await this.askFor(ready.sessionId)
    else if (code === 'personal_library_import_not_found') this.put({ ...ready, status: 'expired' })
    else if (duplicateOf(failure)) {
      // Nothing will become of it, and it takes the place of another.
      this.put({ ...ready, status: 'failed', refusal: failure })
      await sendAgain(untilGone(() => this.api.cancelImport(ready.sessionId)))
    } else this.put({ ...ready, refusal: failure })
  }

  private put(it: KnownImport): void {
    this.known.value = new Map(this.known.peek()).set(it.sessionId, it)
    this.schedule()
  }

  private schedule(): void {
    clearTimeout(this.timer)
    const isAnyAwaited = [...this.known.peek().values()].some(({ status }) => awaited.includes(status))
    if (isAnyAwaited && this.isInFront && !this.isAsking) this.timer = setTimeout(this.askForAll, pollInterval)
  }

  private askForAll = async (): Promise<void> => {
    if (this.isAsking) return
    const isCurrent = this.catalogue.guard()
    this.isAsking = true
    for (const { sessionId, status } of this.known.peek().values()) {
      if (isCurrent() && awaited.includes(status)) await this.askFor(sessionId)
    }
    if (!isCurrent()) return
    this.isAsking = false
    this.schedule()
  }

  private async askFor(sessionId: string): Promise<void> {
    const isCurrent = this.catalogue.guard()
    const isWanted = () => isCurrent() && this.known.peek().has(sessionId)
    try {
      const it = await this.api.importSession(sessionId).ask()
      if (isWanted()) await this.take(it)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isLibraryOff(failure) && isCurrent()) return this.catalogue.disable()
      const isGone = failure instanceof BackendApiError && failure.code === 'personal_library_import_not_found'
      const known = this.known.peek().get(sessionId)
      if (isGone && known && isCurrent()) this.put({ ...known, status: 'expired' })
    }
  }
}

const isLanguageMissing = (sent: Sent<unknown>) =>
  sent.end === 'refused' &&
  sent.failure instanceof BackendApiError &&
  sent.failure.code === 'personal_library_language_unconfirmed'

/** The language to name in a commit; none where the server has found one that we know. */
function commitLocale({ detectionStatus, detectedLocale, language }: PersonalLibraryImport): string | null {
  const detected = VarnelSupportedLanguage.fromLocale(detectedLocale)
  if (detected && detectionStatus === 'detected') return null
  const likely = detected ?? VarnelSupportedLanguage.fromLocale(language?.readerLocale)
  return likely && VarnelSupportedLanguage.policyLocale(likely)
}

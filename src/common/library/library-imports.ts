import { computed, signal } from '@preact/signals'
import type { PersonalLibraryBookDetail } from '../../api/library/library-book'
import type { PersonalLibraryImport } from '../../api/library/library-import'
import { readerLibraryApi } from '../../api/library/reader-library-api'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { type LibraryCatalogue, logLibraryFailure } from './library-catalogue'
import type { LibraryOffline } from './library-offline'
import type { LibraryUnits } from './library-units'

type Imports = readonly PersonalLibraryImport[]

const running: readonly unknown[] = ['queued', 'parsing', 'ready']

/** Files on their way to becoming books. */
export class LibraryImports {
  private readonly api = find(readerLibraryApi)
  private readonly listed = signal<Imports>([])

  constructor(
    private readonly catalogue: LibraryCatalogue,
    private readonly units: LibraryUnits,
    private readonly offline: LibraryOffline,
  ) {
    catalogue.onForget((bookId) => {
      if (bookId === null) this.listed.value = []
    })
  }

  /** Those that are under way, in the server's order. */
  readonly imports = computed(() =>
    this.listed.value.filter(({ committedBookId: bookId }) => !bookId || !this.catalogue.books.value.has(bookId)),
  )

  /** Lists them and makes a book of each that is ready. Never fails: the next refresh tries again. */
  loadImports = async (): Promise<void> => {
    if (!this.catalogue.isEnabled.peek() || isGuest()) return
    const isCurrent = this.catalogue.guard()
    try {
      const imports = await this.api.imports().ask()
      if (isCurrent()) this.listed.value = imports.filter(({ status }) => running.includes(status))
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isCurrent()) logLibraryFailure('imports', failure)
      return
    }
    for (const ready of this.listed.peek().filter(({ status }) => status === 'ready')) {
      if (!isCurrent()) return
      try {
        await this.commitImport(ready)
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (isCurrent()) logLibraryFailure('commit', failure)
      }
    }
  }

  /** Makes a book of an import that is ready. May be sent again: its key is that of the import. */
  commitImport = async (ready: PersonalLibraryImport, prefetch = false): Promise<PersonalLibraryBookDetail> => {
    const isCurrent = this.catalogue.guard()
    const { sessionId, defaultTitle: title, suggestedAuthor: authorName } = ready
    const fields = { title, authorName, sourceLocale: commitLocale(ready) }
    const detail = await this.api.commitImport(sessionId, fields, `commit-${sessionId}`)
    if (isCurrent()) {
      this.units.cacheBookDetail(detail)
      this.dropImport(sessionId)
      if (prefetch) this.offline.prioritizeBook(detail.book.bookId)
    }
    return detail
  }

  dropImport = (sessionId: string): void => {
    this.listed.value = this.listed.peek().filter((it) => it.sessionId !== sessionId)
  }
}

/** The language to name in a commit; none where the server has found one that we know. */
export function commitLocale({ detectionStatus, detectedLocale, language }: PersonalLibraryImport): string | null {
  const detected = VarnelSupportedLanguage.fromLocale(detectedLocale)
  if (detected && detectionStatus === 'detected') return null
  const likely = detected ?? VarnelSupportedLanguage.fromLocale(language?.readerLocale)
  return likely && VarnelSupportedLanguage.policyLocale(likely)
}

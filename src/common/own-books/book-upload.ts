import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryImport } from '../../api/own-books/library-import'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { askBeforeUnload } from '../../platform/app-lifecycle'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { findSent } from '../sending/find-sent'
import { Sending } from '../sending/sending'
import { duplicateOf } from './import-trouble'

/** With other bytes the server would say the same. */
const finalRefusals = [
  'personal_library_duplicate_book',
  'personal_library_file_invalid',
  'personal_library_file_too_large',
]

export const formatOf = ({ name }: File): string => name.slice(name.lastIndexOf('.') + 1).toLowerCase()

/** One file on its way to the server. */
export class BookUpload {
  private readonly api = find(readerLibraryApi)
  private readonly sent = signal(0)
  private readonly arrived = signal<string | null>(null)
  private readonly refusal = signal<BackendApiError | null>(null)
  /** Imports that were there before this one, perhaps of an older file of its name. Null: nothing has left the device yet. */
  private earlierIds: readonly string[] | null = null
  private readonly sending = new Sending('BookUpload', {
    send: async () => {
      this.earlierIds ??= (await this.api.imports().ask()).map(({ sessionId }) => sessionId)
      return this.api.createImport(this.file, formatOf(this.file), (sent, total) => {
        if (total > 0) this.sent.value = sent / total
      })
    },
    find: async () => this.earlierIds && findSent(this.api.imports, this.isIt),
    failed: () => textNow(PersonalLibraryText).actionFailed,
  })

  constructor(private readonly file: File) {}

  get fileName(): string {
    return this.file.name
  }

  get isBusy() {
    return this.sending.isBusy
  }

  /** From 0 to 1. */
  get progress(): ReadonlySignal<number> {
    return this.sent
  }

  /** The import that the server has made of it. */
  get sessionId(): ReadonlySignal<string | null> {
    return this.arrived
  }

  /** The book that was made of this file before. */
  readonly duplicateOf = computed(() => duplicateOf(this.refusal.value))

  /** Whether the same file may be sent once more. */
  readonly canRetry = computed(
    () => !this.isBusy.value && !this.arrived.value && !finalRefusals.includes(this.refusal.value?.code ?? ''),
  )

  /** Why it has not arrived. */
  get words(): string | null {
    return this.duplicateOf.value ? null : this.sending.words
  }

  private isIt = ({ originalFileName, sessionId }: PersonalLibraryImport): boolean =>
    originalFileName === this.file.name && !this.earlierIds?.includes(sessionId)

  run = async () => {
    this.refusal.value = null
    this.sent.value = 0
    const stopAsking = askBeforeUnload(() => true)
    const sent = await this.sending.run(this.file.name).finally(stopAsking)
    if (sent?.end === 'done') this.arrived.value = sent.answer.sessionId
    else if (sent?.failure instanceof BackendApiError) this.refusal.value = sent.failure
    return sent
  }
}

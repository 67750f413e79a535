import type { Account } from '../accounts'
import { type BookOfFile, readBookFile } from './book-file'
import { sha256Of } from './read-picture'
import { UnreadableFile } from './unreadable-file'

/** A file that somebody has sent, on its way to becoming a book. */
export interface OwnImport {
  readonly id: string
  readonly userId: string
  readonly fileName: string
  readonly format: string
  readonly digest: string
  readonly bytes: number
  readonly sentAt: number
  readonly found: BookOfFile | { readonly fault: string }
  readonly bookId: string | null
}

/** How long a file waits, and how long reading it takes. */
const queueMs = 500
const readingMs = 1500

/** Files that readers have sent. Each is read at once, but says so only after a while. */
export class OwnImports {
  private readonly imports = new Map<string, OwnImport>()

  openOf = ({ userId }: Account): readonly OwnImport[] =>
    [...this.imports.values()].filter((it) => it.userId === userId && !it.bookId && statusOf(it) !== 'failed')

  of = ({ userId }: Account, id: string): OwnImport | null => {
    const found = this.imports.get(id)
    return found?.userId === userId ? found : null
  }

  /** The same file once more is the same import. */
  add(account: Account, fileName: string, format: string, file: Buffer): OwnImport {
    const digest = sha256Of(file)
    const former = this.openOf(account).find((it) => it.digest === digest)
    if (former) return former
    const { userId } = account
    const found = read(format, file)
    const facts = { id: crypto.randomUUID(), userId, fileName, format, digest, bytes: file.length }
    const added: OwnImport = { ...facts, sentAt: Date.now(), found, bookId: null }
    this.imports.set(added.id, added)
    return added
  }

  commit = (committed: OwnImport, bookId: string): void => void this.imports.set(committed.id, { ...committed, bookId })

  remove = ({ id }: OwnImport): void => void this.imports.delete(id)
}

function read(format: string, file: Buffer): OwnImport['found'] {
  try {
    return readBookFile(format, file)
  } catch (thrown) {
    // A damaged archive fails anywhere.
    return { fault: thrown instanceof UnreadableFile ? thrown.message : 'import_file_invalid' }
  }
}

export function statusOf({
  bookId,
  sentAt,
  found,
}: OwnImport): 'queued' | 'parsing' | 'ready' | 'failed' | 'committed' {
  if (bookId) return 'committed'
  const passed = Date.now() - sentAt
  if (passed < queueMs) return 'queued'
  if (passed < queueMs + readingMs) return 'parsing'
  return 'fault' in found ? 'failed' : 'ready'
}

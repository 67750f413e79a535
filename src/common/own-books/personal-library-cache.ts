import {
  PersonalLibraryBook,
  PersonalLibraryBookDetail,
  type PersonalLibraryViewMode,
} from '../../api/own-books/library-book'
import { PersonalLibraryCapabilities } from '../../api/own-books/library-capabilities'
import { PersonalLibraryUnit } from '../../api/own-books/library-unit'
import { developerLog } from '../../core/developer-log'
import { sha256Hex } from '../../core/digest'
import { isJsonObject, type Json } from '../../core/json'
import { intOrNull, model, objectOrNull, objects } from '../../core/model'
import { modelJson } from '../../core/model-json'
import { find, service } from '../../core/registry'
import { accountFiles } from '../../core/storage/account-files'
import { parseStoredJson } from '../../core/storage/stored-json'
import { asFailure } from '../../platform/failure'
import type { FileStore } from '../../platform/file-store'

/** What somebody opens in a book: a unit in one of its texts. */
export interface PersonalLibraryUnitKey {
  readonly bookId: string
  readonly unitId: string
  readonly view: PersonalLibraryViewMode
  /** Only of a translation. */
  readonly locale: string | null
}

const Catalogue = model({
  capabilities: objectOrNull('capabilities', PersonalLibraryCapabilities),
  syncCursor: intOrNull('sync_cursor'),
  books: objects('books', PersonalLibraryBook),
})

const isKept = ({ isOwner, bookId }: PersonalLibraryBook) => isOwner && bookId !== ''

/**
 * Copies of the account's own books, so that they open without waiting and without a network. The device may empty it at any
 * time: whoever reads here goes on to the server. Nothing of a book that somebody else shares is kept.
 */
export class PersonalLibraryCache {
  private readonly accounts = find(accountFiles)
  private latest: FileStore | null = null

  async readCatalog() {
    const json = await this.read('catalog.v1.json')
    const catalogue = json && Catalogue(json)
    return catalogue && { ...catalogue, books: catalogue.books.filter(isKept) }
  }

  /** The cursor goes with a whole catalogue only: without the shared books it would hide them at the next start. */
  writeCatalog(
    books: readonly PersonalLibraryBook[],
    capabilities: PersonalLibraryCapabilities | null,
    syncCursor: number | null,
  ): void {
    const own = books.filter(isKept)
    // Whether the server searches is asked anew at each start.
    const known = capabilities && { ...capabilities, searchEnabled: false }
    const cursor = own.length === books.length ? syncCursor : null
    void this.write('catalog.v1.json', { books: own, capabilities: known, syncCursor: cursor })
  }

  removeCatalog = (): void => void this.use((files) => files.remove('catalog.v1.json'))

  async readDetail(bookId: string): Promise<PersonalLibraryBookDetail | null> {
    const json = await this.read(detailPath(bookId))
    const detail = json && PersonalLibraryBookDetail(json)
    return detail && isKept(detail.book) && detail.book.bookId === bookId ? detail : null
  }

  writeDetail(detail: PersonalLibraryBookDetail): void {
    if (isKept(detail.book)) void this.write(detailPath(detail.book.bookId), detail)
  }

  async readUnit(key: PersonalLibraryUnitKey): Promise<PersonalLibraryUnit | null> {
    const json = await this.read(unitPath(key))
    const unit = json && PersonalLibraryUnit(json)
    return unit?.unitId === key.unitId ? unit : null
  }

  writeUnit = (key: PersonalLibraryUnitKey, unit: PersonalLibraryUnit): Promise<void> => this.write(unitPath(key), unit)

  removeUnit = (key: PersonalLibraryUnitKey): Promise<void> => this.use((files) => files.remove(unitPath(key)))

  removeBook = (bookId: string): void => void this.use((files) => files.removeAll(bookPath(bookId)))

  /** Those of a book's units whose own text is here. */
  async cachedSourceUnitIds(bookId: string, unitIds: readonly string[]): Promise<ReadonlySet<string>> {
    const paths = await this.use((files) => files.list(sourcePath(bookId)))
    return new Set(unitIds.filter((unitId) => paths?.has(unitPath({ bookId, unitId, view: 'source', locale: null }))))
  }

  async readPicture(bookId: string, sha256: string): Promise<Uint8Array<ArrayBuffer> | null> {
    return (await this.use((files) => files.readBytes(picturePath(bookId, sha256)))) ?? null
  }

  writePicture = (bookId: string, sha256: string, bytes: Uint8Array<ArrayBuffer>): void =>
    void this.use((files) => files.write({ [picturePath(bookId, sha256)]: bytes }))

  /** For the account that has been here last: by now another may have signed in. */
  clear(): void {
    const { latest } = this
    if (latest) void attempt(() => latest.removeAll())
    this.latest = null
  }

  private async read(path: string): Promise<Json | null> {
    const json = parseStoredJson((await this.use((files) => files.readText(path))) ?? null)
    return isJsonObject(json) ? json : null
  }

  private write = async (path: string, value: object): Promise<void> => {
    const text = JSON.stringify(modelJson(value))
    await this.use((files) => files.write({ [path]: text }))
  }

  private use<T>(work: (files: FileStore) => Promise<T>): Promise<T | undefined> {
    const files = this.accounts.folder('library')
    this.latest = files
    return attempt(() => work(files))
  }
}

/** A device that won't read or write costs a request, not the book. */
async function attempt<T>(work: () => Promise<T>): Promise<T | undefined> {
  try {
    return await work()
  } catch (thrown) {
    developerLog('PersonalLibraryCache', 'The device would not', asFailure(thrown))
  }
}

export const personalLibraryCache = service('PersonalLibraryCache', () => new PersonalLibraryCache())

/** The names of all units are needed again with each that comes. */
const names = new Map<string, string>()
function nameOf(id: string): string {
  const name = names.get(id) ?? sha256Hex(id)
  names.set(id, name)
  return name
}

const bookPath = (bookId: string) => `books/${nameOf(bookId)}/`
const detailPath = (bookId: string) => `${bookPath(bookId)}detail.v1.json`
const sourcePath = (bookId: string) => `${bookPath(bookId)}source/`
const unitPath = ({ bookId, unitId, view, locale }: PersonalLibraryUnitKey) =>
  view === 'source'
    ? `${sourcePath(bookId)}${nameOf(unitId)}.v1.json`
    : `${bookPath(bookId)}translated/${nameOf(`${locale ?? ''}|${unitId}`)}.v1.json`
const picturePath = (bookId: string, sha256: string) => `${bookPath(bookId)}pictures/${sha256}`

import { Table } from './database'

/** Files under paths such as "books/a/detail.json". A file is read as what it was written: text or bytes. */
export interface FileStore {
  readText(path: string): Promise<string | null>
  readBytes(path: string): Promise<Uint8Array<ArrayBuffer> | null>
  /** Writes all files or none, each replacing an earlier one; fails with a `StorageFailure` when space runs out. */
  write(files: Readonly<Record<string, string | Uint8Array<ArrayBuffer>>>): Promise<void>
  remove(path: string): Promise<void>
  /** Removes every file whose path begins with the prefix. */
  removeAll(prefix?: string): Promise<void>
  /** Every text whose path begins with the prefix. */
  readTexts(prefix: string): Promise<ReadonlyMap<string, string>>
  /** Paths that begin with the prefix, and their sizes in bytes; no file is loaded for it. */
  list(prefix?: string): Promise<ReadonlyMap<string, number>>
}

/** Opens the named store, which is created when it is first written to. */
let isToBeKept = false

/** Has the browser spare what is stored when the device runs short of room: for what can't be fetched again. */
export function keepStored(): void {
  if (!isToBeKept) void globalThis.navigator?.storage?.persist?.().catch(() => {})
  isToBeKept = true
}

export const openFileStore = (name: string): FileStore => new TableFileStore(new Table(name))

/** Each file has two entries: its content, and its size for listings. */
class TableFileStore implements FileStore {
  constructor(private readonly table: Table) {}

  async readText(path: string): Promise<string | null> {
    const content = await this.table.get(contentKey(path))
    return typeof content === 'string' ? content : null
  }

  async readTexts(prefix: string): Promise<ReadonlyMap<string, string>> {
    const files = await this.table.entries(contentKey(prefix))
    return new Map(
      files.flatMap(([key, content]) =>
        typeof content === 'string' ? [[key.slice(contentKey('').length), content] as const] : [],
      ),
    )
  }

  async readBytes(path: string): Promise<Uint8Array<ArrayBuffer> | null> {
    const content = await this.table.get(contentKey(path))
    return content instanceof Uint8Array ? (content as Uint8Array<ArrayBuffer>) : null
  }

  write(files: Readonly<Record<string, string | Uint8Array<ArrayBuffer>>>): Promise<void> {
    return this.table.write(
      Object.entries(files).flatMap(([path, content]) => [
        [contentKey(path), content],
        [sizeKey(path), (typeof content === 'string' ? new TextEncoder().encode(content) : content).length],
      ]),
    )
  }

  remove(path: string): Promise<void> {
    return this.table.write([
      [contentKey(path), null],
      [sizeKey(path), null],
    ])
  }

  async removeAll(prefix = ''): Promise<void> {
    await this.table.removeAll([contentKey(prefix), sizeKey(prefix)])
  }

  async list(prefix = ''): Promise<ReadonlyMap<string, number>> {
    const sizes = await this.table.entries(sizeKey(prefix))
    return new Map(sizes.map(([key, size]) => [key.slice(sizeKey('').length), Number(size)]))
  }
}

const contentKey = (path: string) => `content:${path}`
const sizeKey = (path: string) => `size:${path}`

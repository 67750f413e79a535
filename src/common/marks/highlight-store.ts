import type { ReaderHighlight } from '../../api/reader/highlight'
import { SignalMap } from '../../core/signal-map'
import { ScopeLoads } from './scope-loads'

type Highlights = readonly ReaderHighlight[]

/** One highlight, known by the server's id or, until it has answered, by the one that this device gave it. */
export const isSameHighlight = (a: ReaderHighlight, b: ReaderHighlight) =>
  a.highlightId === b.highlightId || (a.clientId !== null && a.clientId === b.clientId)

/** The highlights that are known here, by what they belong to. A change makes a new record in a new list. */
export class HighlightStore {
  private readonly lists = new SignalMap<string, Highlights>()
  readonly loads = new ScopeLoads('ReaderHighlightSession', '划线列表读取失败')

  /** Null before anything is known of the scope. */
  of = (key: string): Highlights | null => this.lists.get(key) ?? null

  /** Puts each record in the place of what it is a newer state of, or behind all others. */
  add(key: string, records: Highlights): void {
    let list = this.lists.peek(key) ?? []
    for (const record of records) {
      const position = list.findIndex((other) => isSameHighlight(other, record))
      if (position < 0) list = [...list, record]
      else
        list = list.flatMap((other, at) => (at === position ? [record] : isSameHighlight(other, record) ? [] : [other]))
    }
    this.lists.set(key, list)
  }

  remove(key: string, records: Highlights): void {
    const list = this.lists.peek(key)
    if (list)
      this.lists.set(
        key,
        list.filter((other) => !records.some((record) => isSameHighlight(other, record))),
      )
  }

  /** What the server tells of a highlight changed elsewhere. Of scopes that nobody has loaded, a load will tell. */
  apply(record: ReaderHighlight): void {
    const key = record.ownerKey
    if (!this.lists.peek(key)) return
    if (record.isDeleted) this.remove(key, [record])
    else this.add(key, [record])
  }

  /**
   * Takes the server's whole list over. It was asked for when `before` was known: what was made, changed or deleted here
   * since then it can't know.
   */
  replace(key: string, fetched: Highlights, before: Highlights): void {
    const list = this.lists.peek(key) ?? []
    const known = new Set(before)
    const changed = list.filter((record) => !known.has(record))
    const kept = new Set(list.map(({ highlightId }) => highlightId))
    const deleted = new Set(before.map(({ highlightId }) => highlightId).filter((id) => !kept.has(id)))
    const there = fetched.filter((record) => !record.isDeleted && !deleted.has(record.highlightId))
    this.lists.set(key, there)
    this.add(key, changed)
  }

  forget(key: string): void {
    this.lists.delete(key)
    this.loads.evict(key)
  }

  clear(): void {
    this.lists.clear()
    this.loads.forgetAll()
  }
}

export const byHighlightPlace = (a: ReaderHighlight, b: ReaderHighlight): number =>
  a.paragraphIndex - b.paragraphIndex || a.selectionStartOffset - b.selectionStartOffset

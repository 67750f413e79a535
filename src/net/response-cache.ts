import { AccountResetOrder, registerAccountReset } from '../core/account-scope'
import { parseIsoDate } from '../core/iso-date'
import { isJsonObject, type Json, jsonMap, jsonString } from '../core/json'
import { service } from '../core/registry'
import { parseStoredJson } from '../core/storage/stored-json'
import type { QueryParameters } from './query-parameters'
import { ResponseCachePolicy, usualBytes } from './response-cache-policy'

/** A store of texts that answers at once. */
export interface ResponseCacheStore {
  getString(key: string): string | null
  setString(key: string, value: string): void
  remove(key: string): void
  keys(): readonly string[]
  clearAll(): void
}

export interface ResponseCacheEntry {
  readonly body: string
  readonly savedAt: Date
  /** A write has failed since that may have changed it: it can still be shown, but doesn't stand in for the server. */
  readonly isInDoubt?: boolean
}

interface CachedRequest {
  readonly namespace: string
  /** Who asked; null for a guest. */
  readonly userId: string | null
  readonly path: string
  readonly query: QueryParameters
  readonly locale: string
}

const maxAgeSeconds = 7 * 24 * 3600

const pathsTo = (path: string) => path.split('/').map((_, index, segments) => segments.slice(0, index + 1).join('/'))

/** Bodies of successful reads, kept across starts. Written only from answers that the HTTP client reads. */
export class ResponseCache {
  /** When an answer was asked for that is kept, by its key, and when something was last written, by its path. */
  private readonly askedAt = new Map<string, number>()
  private readonly writtenAt = new Map<string, number>()

  constructor(private readonly store: ResponseCacheStore) {
    registerAccountReset({ order: AccountResetOrder.responseCache, name: 'responseCache', reset: () => this.clear() })
  }

  static keyFor({ namespace, userId, path, query, locale }: CachedRequest): string {
    const parameters = Object.entries(query)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, String(value)] as const)
      .sort(([a], [b]) => (a < b ? -1 : 1))
    return JSON.stringify([namespace, userId, path, parameters, locale])
  }

  readEntry(key: string, staleFor: number = maxAgeSeconds): ResponseCacheEntry | null {
    const stored = this.store.getString(key)
    if (stored === null) return null
    const entry = decode(stored)
    const age = entry ? ageInSeconds(entry) : -1
    if (entry && age >= 0 && age <= staleFor) return entry
    this.store.remove(key)
    return null
  }

  /** Keeps an answer unless a newer one is there, or something was written since it was asked for. */
  write(key: string, body: string, askedAt = performance.now()): void {
    const isOutdated = askedAt < Math.max(this.askedAt.get(key) ?? 0, this.writtenAt.get(pathOf(key)) ?? 0)
    const { mostBytes = usualBytes, mostPages } = ResponseCachePolicy.ruleFor(pathOf(key)) ?? {}
    if (isOutdated || isLonger(body, mostBytes)) return
    if (mostPages !== undefined && !this.makeRoom(key, mostPages)) return
    this.askedAt.set(key, askedAt)
    this.store.setString(key, encode({ savedAt: new Date(), body }))
  }

  /** Whether there is room for one more page behind the first. A new first one takes those with it that followed the former. */
  private makeRoom(key: string, mostPages: number): boolean {
    const isLater = (page: string) => page !== key && pathOf(page) === pathOf(key) && page.includes('"cursor"')
    const later = this.store.keys().filter(isLater)
    if (key.includes('"cursor"')) return later.length < mostPages
    for (const page of later) this.store.remove(page)
    return true
  }

  remove(key: string): void {
    this.store.remove(key)
  }

  /** After a write: what is kept of its path and of those above no longer holds, nor what readers see of an author's work. */
  dropFor(writtenPath: string): void {
    for (const key of this.outdate(writtenPath)) this.store.remove(key)
  }

  /** After a write that has failed, but may have been done. Without a network there is nothing better to show. */
  doubtFor(writtenPath: string): void {
    for (const key of this.outdate(writtenPath)) {
      const entry = decode(this.store.getString(key) ?? '')
      if (entry && !entry.isInDoubt) this.store.setString(key, encode({ ...entry, isInDoubt: true }))
    }
  }

  /** From now on no answer is kept that was asked for before the write. Gives the keys of those that are. */
  private outdate(writtenPath: string): readonly string[] {
    const forReaders = writtenPath.replace('/author/', '/reader/')
    const paths = new Set([...pathsTo(writtenPath), ...pathsTo(forReaders)])
    const now = performance.now()
    for (const path of paths) if (ResponseCachePolicy.ruleFor(path)) this.writtenAt.set(path, now)
    return this.store.keys().filter((key) => paths.has(pathOf(key)))
  }

  /** After a write elsewhere: what is kept of a path says the same again. */
  change(path: string, changes: Json): void {
    for (const key of this.store.keys()) {
      const entry = pathOf(key) === path && decode(this.store.getString(key) ?? '')
      const body = entry && parseStoredJson(entry.body)
      if (!entry || !isJsonObject(body)) continue
      this.store.setString(key, encode({ ...entry, body: JSON.stringify({ ...body, ...changes }) }))
    }
  }

  clear(): void {
    this.store.clearAll()
  }

  /** Run once at start, so that what nobody reads any more does not stay for ever. */
  evictExpired(): void {
    for (const key of this.store.keys()) this.readEntry(key, ResponseCachePolicy.ruleFor(pathOf(key))?.staleFor)
  }
}

export const ageInSeconds = ({ savedAt }: ResponseCacheEntry) => (Date.now() - savedAt.getTime()) / 1000

export const responseCache = service<ResponseCache>('ResponseCache', () => {
  throw new Error('start-up opens the response cache')
})

function pathOf(key: string): string {
  const parts = parseStoredJson(key)
  const path = Array.isArray(parts) ? parts[2] : null
  return typeof path === 'string' ? path : ''
}

/** Only a text that may be too long is written out to be counted: no letter takes more than three bytes. */
const isLonger = (text: string, bytes: number) =>
  text.length * 3 > bytes && new TextEncoder().encode(text).length > bytes

/** The time stands before the answer, which stays as it came: to wrap a large one in JSON takes longer than to read it. */
const encode = ({ savedAt, isInDoubt, body }: ResponseCacheEntry) =>
  savedAt.toISOString() + (isInDoubt ? doubt : '') + body

const timeLength = new Date(0).toISOString().length
/** No answer begins with it. */
const doubt = '?'

function decode(stored: string): ResponseCacheEntry | null {
  const savedAt = parseIsoDate(stored.slice(0, timeLength))
  if (!savedAt) return decodeWrapped(stored)
  const isInDoubt = stored[timeLength] === doubt
  return { savedAt, isInDoubt, body: stored.slice(timeLength + Number(isInDoubt)) }
}

/** As earlier builds stored it. */
function decodeWrapped(stored: string): ResponseCacheEntry | null {
  const map = jsonMap(parseStoredJson(stored))
  const savedAt = parseIsoDate(jsonString(map, 'saved_at'))
  return savedAt && typeof map.body === 'string' ? { body: map.body, savedAt } : null
}

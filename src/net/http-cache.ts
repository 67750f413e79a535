import { type ReadonlySignal, signal } from '@preact/signals'
import type { HttpAnswer } from '../platform/http-transport'
import { anonymousQuery } from './anonymous-query'
import { decodePayload } from './backend-api-error'
import type { HttpReply } from './http-answer-reading'
import { HttpAuthMode } from './http-auth-mode'
import type { HttpCredentials } from './http-credentials'
import type { HttpOptions } from './http-options'
import type { QueryParameters } from './query-parameters'
import { ageInSeconds, ResponseCache } from './response-cache'
import { ResponseCachePolicy } from './response-cache-policy'

export interface CachedResponse {
  readonly data: unknown
  readonly savedAt: Date
  readonly isFresh: boolean
}

export interface PeekOptions {
  readonly authMode?: HttpAuthMode
  readonly queryParameters?: QueryParameters
}

/** The response cache as one client uses it, and whether the server can be reached. */
export class HttpCache {
  private readonly offline = signal<Date | null>(null)

  constructor(
    private readonly options: HttpOptions,
    private readonly credentials: HttpCredentials,
  ) {}

  get offlineSince(): ReadonlySignal<Date | null> {
    return this.offline
  }

  /** None for what is never cached. */
  keyFor(method: string, path: string, query: QueryParameters, authenticated: boolean): string | null {
    if (!this.options.responseCache || method !== 'GET' || !ResponseCachePolicy.ruleFor(path)) return null
    return ResponseCache.keyFor({
      namespace: this.options.runtimeApi?.environment.storageNamespace ?? '',
      userId: authenticated ? (this.options.userIdProvider?.() ?? '') : null,
      path,
      query,
      locale: this.options.localeProvider?.() ?? '',
    })
  }

  /** What the server last said, while it cannot be reached. */
  standIn(path: string, key: string | null): HttpReply | null {
    const entry = key && this.options.responseCache?.readEntry(key, ResponseCachePolicy.ruleFor(path)?.staleFor)
    if (!entry || entry.isInDoubt) return null
    this.markOffline()
    return { data: decodePayload(entry.body), cacheable: false, cacheControl: null }
  }

  markOffline(): void {
    this.offline.value = new Date()
  }

  markOnline(): void {
    this.offline.value = null
  }

  store(key: string | null, { body }: HttpAnswer, { cacheable, data }: HttpReply, askedAt: number): void {
    if (!key) return
    // A gateway may answer with a page of its own and status 200.
    const isJson = data instanceof Object
    if (!cacheable) this.options.responseCache?.remove(key)
    else if (typeof body === 'string' && isJson) this.options.responseCache?.write(key, body, askedAt)
  }

  peek(
    path: string,
    { authMode = HttpAuthMode.requiredToken, queryParameters = {} }: PeekOptions,
  ): CachedResponse | null {
    const rule = ResponseCachePolicy.ruleFor(path)
    if (!rule) return null
    const authenticated = authMode !== HttpAuthMode.none && this.credentials.hasSession
    const query = authenticated ? queryParameters : anonymousQuery(this.options, 'GET', path, queryParameters)
    const key = this.keyFor('GET', path, query, authenticated)
    const entry = key && this.options.responseCache?.readEntry(key, rule.staleFor)
    if (!entry) return null
    const isFresh = ageInSeconds(entry) < rule.freshFor && !entry.isInDoubt
    return { data: decodePayload(entry.body), savedAt: entry.savedAt, isFresh }
  }
}

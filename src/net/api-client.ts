import { isJsonObject, type Json } from '../core/json'
import { Failure } from '../platform/failure'
import { type BackendApiError, invalidResponse, parseErrorEnvelope } from './backend-api-error'
import type { CachedResponse } from './http-cache'
import { HttpError, HttpRequestSuperseded } from './http-failures'
import type { HttpUtil } from './http-util'

export interface CachedValue<T> {
  readonly value: T
  readonly savedAt: Date
  readonly isFresh: boolean
}

interface RequestOptions {
  /** Binds the request to a page or controller that may lose interest in its answer. */
  readonly isCurrent?: () => boolean
}

type Send = (http: HttpUtil) => Promise<unknown>

export const baseErrorCodes = ['bad_request', 'field_required', 'unauthorized', 'value_too_long'] as const

/** Base of the API classes, one for each area of the server. Each of their methods sends one request and reads it. */
export abstract class ApiClient {
  /** Set by start-up: what happens when the server says that the session has ended. */
  static sessionExpiredHandler: ((error: BackendApiError) => void) | null = null

  static handleSessionExpired(error: BackendApiError): void {
    if (error.isSessionExpired) ApiClient.sessionExpiredHandler?.(error)
  }

  /** Codes this area may answer with; any other reads as "unknown_error". */
  protected readonly knownErrorCodes: ReadonlySet<string> = new Set(baseErrorCodes)

  constructor(protected readonly http: HttpUtil) {}

  get contractProposalsEnabled(): boolean {
    return this.http.unpublishedContractsEnabled
  }

  protected request<T>(send: Send, parse: (data: unknown) => T, { isCurrent }: RequestOptions = {}): Promise<T> {
    return this.exchange(send, parse, isCurrent, (error) => error.isSessionExpired)
  }

  /** For calls that confirm the reader's identity again: their 401 means a wrong confirmation, not an ended session. */
  protected requestSecondaryAuth<T>(send: Send, parse: (data: unknown) => T): Promise<T> {
    return this.exchange(send, parse, undefined, (error) => error.code === 'session_inactive')
  }

  /** What a screen shows until the live answer is there. */
  protected readCached<T>(
    peek: (http: HttpUtil) => CachedResponse | null,
    parse: (data: unknown) => T,
  ): CachedValue<T> | null {
    const cached = peek(this.http)
    if (!cached) return null
    try {
      return { value: parse(cached.data), savedAt: cached.savedAt, isFresh: cached.isFresh }
    } catch (thrown) {
      if (thrown instanceof Failure) return null
      throw thrown
    }
  }

  protected readError({ data, message, status }: HttpError): BackendApiError {
    return parseErrorEnvelope(data, message, this.knownErrorCodes, status)
  }

  private async exchange<T>(
    send: Send,
    parse: (data: unknown) => T,
    isCurrent: (() => boolean) | undefined,
    isExpired: (error: BackendApiError) => boolean,
  ): Promise<T> {
    const checkCurrent = () => {
      if (isCurrent?.() === false) throw new HttpRequestSuperseded()
    }
    let data: unknown
    try {
      data = await send(this.http)
    } catch (thrown) {
      if (!(thrown instanceof HttpError)) throw thrown
      checkCurrent()
      const error = this.readError(thrown)
      if (isExpired(error)) {
        if (isCurrent) this.http.notifyUnauthorized()
        ApiClient.handleSessionExpired(error)
      }
      throw error
    }
    checkCurrent()
    return parse(data)
  }
}

/** The answer as an object; any other shape fails. */
export function asMap(data: unknown): Json {
  if (!isJsonObject(data)) throw invalidResponse()
  return data
}

/** A model for each object of a list; other elements are skipped, and what is no list fails. */
export function requireList<T>(data: unknown, parse: (item: Json) => T): readonly T[] {
  if (!Array.isArray(data)) throw invalidResponse()
  return data.filter(isJsonObject).map((item) => parse(item))
}

export const normalizeState = (value: string, allowed: ReadonlySet<string>): string =>
  value !== '' && allowed.has(value) ? value : 'unknown'

import { isJsonObject, type Json } from '../core/json'
import type { Kept, Read } from '../core/latest'
import { Failure } from '../platform/failure'
import { type BackendApiError, invalidResponse, isGatewayPage, parseErrorEnvelope } from './backend-api-error'
import { HttpAuthMode } from './http-auth-mode'
import type { HttpCall } from './http-exchange'
import { HttpError, HttpRequestSuperseded } from './http-failures'
import type { HttpUtil } from './http-util'
import { queryParams } from './query-parameters'

interface RequestOptions {
  /** Tells whether the answer is still wanted; asked after every wait. */
  readonly isCurrent?: () => boolean
}

/** A question that one address of the server answers. */
interface ServerRead<T> extends Read<T> {
  /** No kept answer will do: what comes next hangs on it, such as whether something is sent again. */
  readonly askServer: () => Promise<T>
}

type Send = (http: HttpUtil) => Promise<unknown>

type ReadCall = Pick<HttpCall, 'authMode' | 'queryParameters'>
type WriteCall = Omit<HttpCall, 'method' | 'path' | 'authMode' | 'binary'> & Partial<Pick<HttpCall, 'authMode'>>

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

  /**
   * A question whose answer is an object. Nothing is sent before somebody shows it (`Latest.show`) or asks it
   * (`read.ask()`). Guests may ask it only where the call says so: `{ authMode: 'optionalToken' }`.
   */
  protected read<T>(path: string, parse: (map: Json) => T, call: Partial<ReadCall> = {}): ServerRead<T> {
    return this.readData(path, (data) => parse(asMap(data)), call)
  }

  /** The same where the answer is a bare list: a model for each object in it. */
  protected readList<T>(
    path: string,
    parse: (item: Json) => T,
    call: Partial<ReadCall> = {},
  ): ServerRead<readonly T[]> {
    return this.readData(path, (data) => requireList(data, parse), call)
  }

  /** For an answer of any other shape. */
  protected readData<T>(path: string, parse: (data: unknown) => T, call: Partial<ReadCall> = {}): ServerRead<T> {
    const options = {
      authMode: HttpAuthMode.requiredToken,
      ...call,
      queryParameters: queryParams(call.queryParameters),
    }
    return {
      kept: () => this.readKept(path, parse, options),
      ask: (isCurrent) => this.request((http) => http.get(path, { ...options, isCurrent }), parse, { isCurrent }),
      askServer: () => this.request((http) => http.get(path, { ...options, onlyServer: true }), parse),
    }
  }

  private readKept<T>(path: string, parse: (data: unknown) => T, options: ReadCall): Kept<T> | null {
    const kept = this.http.peek(path, options)
    if (!kept) return null
    try {
      return { value: parse(kept.data), savedAt: kept.savedAt, isFresh: kept.isFresh }
    } catch (thrown) {
      if (thrown instanceof Failure) return null
      throw thrown
    }
  }

  /**
   * Changes something on the server, for the account that is signed in: `this.write('PUT', path, Follow, { data })`. Null
   * stands for an answer that says nothing.
   */
  protected write(method: WriteMethod, path: string, parse?: null, call?: WriteCall): Promise<void>
  protected write<T>(method: WriteMethod, path: string, parse: (map: Json) => T, call?: WriteCall): Promise<T>
  protected write<T>(
    method: WriteMethod,
    path: string,
    parse?: ((map: Json) => T) | null,
    { authMode = HttpAuthMode.requiredToken, ...call }: WriteCall = {},
  ): Promise<T | undefined> {
    return this.request(
      (http) => http.call({ method, path, authMode, ...call }),
      (data) => parse?.(asMap(data)),
    )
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
    if (isGatewayPage(data)) throw invalidResponse()
    return parse(data)
  }
}

type WriteMethod = Exclude<HttpCall['method'], 'GET'>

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

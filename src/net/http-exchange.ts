import { jsonMap } from '../core/json'
import type { HttpAnswer, HttpTransport } from '../platform/http-transport'
import { TransportFailure } from '../platform/http-transport'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { textNow } from '../text/use-text'
import { anonymousQuery } from './anonymous-query'
import { BackendApiError, decodePayload, wrongProofs } from './backend-api-error'
import { type HttpReply, readAnswer } from './http-answer-reading'
import { HttpAuthMode } from './http-auth-mode'
import type { HttpCache } from './http-cache'
import type { HttpCredentials } from './http-credentials'
import { ClientEnvironmentException, HttpError, HttpRequestSuperseded } from './http-failures'
import type { HttpOptions } from './http-options'
import { sendWithRetry } from './http-retry'
import { type QueryParameters, queryText } from './query-parameters'

export interface HttpCall {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  readonly path: string
  readonly authMode: HttpAuthMode
  readonly binary?: boolean
  readonly data?: unknown
  readonly headers?: Readonly<Record<string, string>>
  readonly isCurrent?: () => boolean
  /** For a write that changes nothing of what lists and pages say, such as a reading position. */
  readonly leavesKept?: boolean
  readonly keepalive?: boolean
  readonly lasting?: boolean
  /** For a question that no kept answer may stand in for while the server can't be reached. */
  readonly onlyServer?: boolean
  readonly onSendProgress?: (sent: number, total: number) => void
  readonly queryParameters?: QueryParameters
  readonly refreshGuardedAuth?: boolean
  readonly treat401AsSessionExpired?: boolean
}

/** What the exchanges of one client share. */
export interface HttpClient {
  readonly options: HttpOptions
  readonly baseHeaders: Readonly<Record<string, string>>
  readonly transport: HttpTransport
  readonly credentials: HttpCredentials
  readonly cache: HttpCache
  notifyUnauthorized(): void
}

/**
 * One request from its first check to its answer. It may be suspended at many points, and after each of them the account
 * may have changed or the page been closed; an answer meant for a former account is never delivered.
 */
export class HttpExchange {
  private readonly sessionIdentity: string | null
  private readonly askedAt = performance.now()

  constructor(
    private readonly client: HttpClient,
    private readonly call: HttpCall,
  ) {
    this.sessionIdentity = this.presentIdentity
  }

  async run(): Promise<HttpReply> {
    this.checkCurrent()
    const standIn = await this.checkRuntime()
    if (standIn) return standIn
    let token: string | null
    try {
      token = await this.findToken()
    } catch (thrown) {
      return this.withoutNewToken(thrown)
    }
    const { method, path } = this.call
    const cacheKey = this.client.cache.keyFor(method, path, this.queryFor(token), token !== null)
    try {
      const answer = await this.sendFirst(token)
      this.checkCurrent()
      if (token !== null && answer.status === 401 && !isWrongProof(answer))
        return await this.afterRejection(answer, token, cacheKey)
      return this.read(answer, cacheKey)
    } catch (thrown) {
      return this.afterFailure(thrown, cacheKey)
    }
  }

  private get presentIdentity(): string | null {
    return this.client.options.sessionIdentityProvider?.() ?? null
  }

  private checkCurrent = () => {
    if (this.presentIdentity !== this.sessionIdentity || this.call.isCurrent?.() === false) {
      throw new HttpRequestSuperseded()
    }
  }

  private async verifyRuntime(): Promise<void> {
    await this.client.options.runtimeApi?.verify()
    this.checkCurrent()
  }

  /** Gives a cached answer when the server cannot even be asked who it is. */
  private async checkRuntime(): Promise<HttpReply | null> {
    try {
      await this.verifyRuntime()
      return null
    } catch (thrown) {
      if (!(thrown instanceof ClientEnvironmentException)) throw thrown
      const isOffline = thrown.failure === 'unavailable'
      // Also when the page has closed meanwhile: the pages below show kept answers as well.
      if (isOffline) this.client.cache.markOffline()
      this.checkCurrent()
      const standIn = isOffline ? this.unsentStandIn() : null
      if (standIn) return standIn
      throw new HttpError(503, thrown.message)
    }
  }

  /** The token has run out and the server could not be reached for another. */
  private withoutNewToken(thrown: unknown): HttpReply {
    const isOffline = thrown instanceof BackendApiError && thrown.isServerAway
    const standIn = isOffline ? this.unsentStandIn() : null
    if (standIn) return standIn
    throw thrown
  }

  private unsentStandIn(): HttpReply | null {
    const { call, client } = this
    const authenticated = call.authMode !== HttpAuthMode.none && client.credentials.hasSession
    const query = authenticated ? (call.queryParameters ?? {}) : this.queryFor(null)
    return this.standIn(client.cache.keyFor(call.method, call.path, query, authenticated))
  }

  private standIn(cacheKey: string | null): HttpReply | null {
    return this.call.onlyServer ? null : this.client.cache.standIn(this.call.path, cacheKey)
  }

  private async findToken(): Promise<string | null> {
    const { authMode, isCurrent, refreshGuardedAuth } = this.call
    if (authMode === HttpAuthMode.none) return null
    const { credentials, options } = this.client
    let token = credentials.takeUsableToken()
    if (token !== null) return token
    if (isCurrent && !refreshGuardedAuth) throw new HttpRequestSuperseded()
    if (options.refreshAccessToken) {
      const refreshed = await credentials.refreshOnce()
      this.checkCurrent()
      if (refreshed) token = credentials.takeUsableToken()
    }
    if (token === null && authMode === HttpAuthMode.requiredToken) {
      if (!isCurrent) this.client.notifyUnauthorized()
      const message = textNow(VarnelErrorText).missingCredential
      throw new HttpError(401, message, { error: { code: 'unauthorized', message } })
    }
    return token
  }

  private sendFirst(token: string | null): Promise<HttpAnswer> {
    const attempt = () => this.attempt(token)
    if (this.call.method !== 'GET') return attempt()
    const onConnectionLost = () => this.client.options.runtimeApi?.invalidate()
    return sendWithRetry({ attempt, checkCurrent: this.checkCurrent, onConnectionLost })
  }

  private async attempt(token: string | null): Promise<HttpAnswer> {
    await this.verifyRuntime()
    const { method, path, binary, keepalive, lasting, onSendProgress } = this.call
    const headers = this.headersFor(token)
    return this.client.transport({
      method,
      url: this.client.options.baseUrl.replace(/\/$/, '') + path + queryText(this.queryFor(token)),
      headers,
      body: bodyOf(this.call.data, headers),
      binary,
      keepalive,
      lasting,
      onSendProgress,
    })
  }

  private queryFor(token: string | null): QueryParameters {
    const { method, path, queryParameters = {} } = this.call
    return token === null ? anonymousQuery(this.client.options, method, path, queryParameters) : queryParameters
  }

  private headersFor(token: string | null): Headers {
    const headers = new Headers({ Accept: this.call.binary ? '*/*' : 'application/json', ...this.call.headers })
    for (const [name, value] of Object.entries(this.client.baseHeaders)) headers.set(name, value)
    const locale = this.client.options.localeProvider?.()
    // An account may carry a text that is no tag; the request must not fail for that.
    if (locale && /^[\w-]+$/.test(locale) && !headers.has('X-Varnel-Locale')) headers.set('X-Varnel-Locale', locale)
    if (token !== null && !headers.has('Authorization')) headers.set('Authorization', authorizationHeaderValue(token))
    return headers
  }

  /** The server refused a token that had not run out. */
  private async afterRejection(answer: HttpAnswer, rejected: string, cacheKey: string | null): Promise<HttpReply> {
    const { options } = this.client
    if (!options.refreshAccessToken && this.call.authMode === HttpAuthMode.optionalToken) {
      const anonymous = await this.attempt(null)
      this.checkCurrent()
      return this.read(anonymous, null)
    }
    const token = options.refreshAccessToken ? await this.replaceToken(rejected) : null
    const last = token === null ? answer : await this.attempt(token)
    this.checkCurrent()
    if (last.status === 401 && this.call.treat401AsSessionExpired !== false && !this.call.isCurrent) {
      this.client.notifyUnauthorized()
    }
    return this.read(last, cacheKey)
  }

  private async replaceToken(rejected: string): Promise<string | null> {
    const { credentials } = this.client
    const stored = credentials.takeUsableToken()
    if (stored !== null && stored !== rejected) return stored
    const refreshed = await credentials.refreshOnce()
    this.checkCurrent()
    return refreshed ? credentials.takeUsableToken() : null
  }

  private read(answer: HttpAnswer, cacheKey: string | null): HttpReply {
    this.client.cache.markOnline()
    const reply = readAnswer(answer)
    this.client.cache.store(cacheKey, answer, reply, this.askedAt)
    return reply
  }

  private afterFailure(thrown: unknown, cacheKey: string | null): HttpReply {
    if (thrown instanceof ClientEnvironmentException) {
      this.checkCurrent()
      throw new HttpError(503, thrown.message)
    }
    if (!(thrown instanceof TransportFailure)) throw thrown
    this.checkCurrent()
    this.client.options.runtimeApi?.invalidate()
    const standIn = this.standIn(cacheKey)
    if (standIn) return standIn
    const isTimeout = thrown.kind === 'timeout'
    throw new HttpError(0, textNow(VarnelErrorText)[isTimeout ? 'timeout' : 'connectionFailed'])
  }
}

const isWrongProof = ({ body }: HttpAnswer) => wrongProofs.includes(jsonMap(decodePayload(body), 'error').code)

export const authorizationHeaderValue = (token: string) => `Bearer ${token}`

function bodyOf(data: unknown, headers: Headers): string | Uint8Array | FormData | undefined {
  if (data === undefined || data instanceof FormData || data instanceof Uint8Array) return data
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json')
  return JSON.stringify(data)
}

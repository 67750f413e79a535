import type { ReadonlySignal } from '@preact/signals'
import { service } from '../core/registry'
import { ignoreFailure } from '../platform/failure'
import { httpTransport } from '../platform/http'
import type { HttpTransport } from '../platform/http-transport'
import { anonymousQuery } from './anonymous-query'
import type { HttpReply } from './http-answer-reading'
import { HttpAuthMode } from './http-auth-mode'
import { type CachedResponse, HttpCache, type PeekOptions } from './http-cache'
import { HttpCredentials } from './http-credentials'
import { type HttpCall, type HttpClient, HttpExchange } from './http-exchange'
import { ContractCapabilityError } from './http-failures'
import type { HttpOptions } from './http-options'
import { queryText } from './query-parameters'

type Options<Key extends keyof HttpCall> = Partial<Pick<HttpCall, Key>>
type GetOptions = Options<'authMode' | 'isCurrent' | 'onlyServer' | 'queryParameters'>
type PostOptions = Options<
  | 'authMode'
  | 'data'
  | 'headers'
  | 'isCurrent'
  | 'keepalive'
  | 'lasting'
  | 'leavesKept'
  | 'onSendProgress'
  | 'queryParameters'
  | 'refreshGuardedAuth'
  | 'treat401AsSessionExpired'
>
type PutOptions = Options<'data' | 'headers' | 'isCurrent' | 'leavesKept' | 'queryParameters' | 'refreshGuardedAuth'>
type DeleteOptions = Options<'data' | 'queryParameters' | 'treat401AsSessionExpired'>
type ProposalGetOptions = GetOptions & { readonly contractQueryParameter?: string }

const { none, requiredToken } = HttpAuthMode

/** How long an answer waits for the page that needs it, in milliseconds. */
const soon = 10_000

/** The only road to the server. API classes hand it a path, a body and options, and get decoded data back. */
export class HttpUtil {
  private readonly client: HttpClient
  private readonly askedAhead = new Map<string, Promise<HttpReply>>()

  constructor(baseHeaders: Readonly<Record<string, string>>, options: HttpOptions) {
    const credentials = new HttpCredentials(options)
    const transport: HttpTransport = options.transport ?? httpTransport
    const cache = new HttpCache(options, credentials)
    const notifyUnauthorized = () => options.onUnauthorized?.()
    this.client = { options, baseHeaders, transport, credentials, cache, notifyUnauthorized }
  }

  /** Set while the server can't be reached, so that what is shown may be old; null once it answers again. */
  get offlineSince(): ReadonlySignal<Date | null> {
    return this.client.cache.offlineSince
  }

  get(path: string, options: GetOptions = {}): Promise<unknown> {
    return this.request({ method: 'GET', path, authMode: requiredToken, refreshGuardedAuth: true, ...options })
  }

  getReply(path: string, options: Options<'authMode' | 'queryParameters'> = {}): Promise<HttpReply> {
    return this.send({ method: 'GET', path, authMode: requiredToken, ...options })
  }

  /** Asks what a page will ask whose code is still on its way. The first one to ask the same soon takes this answer. */
  async askAhead(path: string, options: Options<'authMode' | 'queryParameters'>): Promise<unknown> {
    const call = { method: 'GET', path, authMode: requiredToken, ...options } as const
    const [key, answer] = [this.keyOf(call), this.send(call)]
    this.askedAhead.set(key, answer)
    try {
      return (await answer).data
    } finally {
      setTimeout(() => this.askedAhead.delete(key), soon)
    }
  }

  async getBytes(path: string, options: Options<'authMode' | 'isCurrent'> = {}): Promise<Uint8Array> {
    const binaryRead = { method: 'GET', path, binary: true, refreshGuardedAuth: true } as const
    return (await this.request({ ...binaryRead, authMode: requiredToken, ...options })) as Uint8Array
  }

  /** A post bound to a page is dropped when no usable token is held, unless the caller passes `refreshGuardedAuth`. */
  post(path: string, options: PostOptions = {}): Promise<unknown> {
    return this.request({ method: 'POST', path, authMode: requiredToken, ...options })
  }

  put(path: string, options: PutOptions = {}): Promise<unknown> {
    return this.request({ method: 'PUT', path, authMode: requiredToken, ...options })
  }

  patch(path: string, data: unknown): Promise<unknown> {
    return this.request({ method: 'PATCH', path, authMode: requiredToken, data })
  }

  delete(path: string, options: DeleteOptions = {}): Promise<unknown> {
    return this.request({ method: 'DELETE', path, authMode: requiredToken, ...options })
  }

  publicGet(path: string, options: Options<'queryParameters'> = {}): Promise<unknown> {
    return this.request({ method: 'GET', path, authMode: none, ...options })
  }

  async proposalGet(path: string, contractPath: string, options: ProposalGetOptions = {}): Promise<unknown> {
    const { contractQueryParameter, ...getOptions } = options
    this.requireContractProposal('GET', contractPath)
    if (contractQueryParameter && getOptions.queryParameters?.[contractQueryParameter] == null) {
      throw new TypeError(`contract_query_parameter_missing: ${contractQueryParameter}`)
    }
    return this.get(path, getOptions)
  }

  /** Cached answer of a read that may be shown before it is refreshed. Sends nothing. */
  peek(path: string, options: PeekOptions = {}): CachedResponse | null {
    return this.client.cache.peek(path, options)
  }

  /** Whether somebody is signed in, also with a token that has to be refreshed. */
  get hasSession(): boolean {
    return this.client.credentials.hasSession
  }

  /** Whether endpoints may be called that only servers under test offer. */
  get unpublishedContractsEnabled(): boolean {
    return this.client.options.unpublishedContractsEnabled ?? false
  }

  get bookmarkPositionsEnabled(): boolean {
    return this.unpublishedContractsEnabled && this.client.options.runtimeApi?.bookmarkPositions === true
  }

  /** The contract path is the endpoint's path with ":param" for each id. */
  requireContractProposal(method: string, contractPath: string): void {
    if (!isContractPath(contractPath)) throw new TypeError(`contract_path_invalid: ${contractPath}`)
    const isAllowed = isBookmarkPositionContract(method, contractPath)
      ? this.bookmarkPositionsEnabled
      : this.unpublishedContractsEnabled
    if (!isAllowed) throw new ContractCapabilityError(method, contractPath)
  }

  notifyUnauthorized(): void {
    this.client.notifyUnauthorized()
  }

  /** Any call at all, for API classes that name its method in one place. */
  call(call: HttpCall): Promise<unknown> {
    return this.request(call)
  }

  private async send(call: HttpCall): Promise<HttpReply> {
    const asked = call.method === 'GET' && this.takeAnswer(call)
    const answer = asked && (await asked)
    if (answer) return answer
    const cache = call.method === 'GET' || call.leavesKept ? null : this.client.options.responseCache
    try {
      const reply = await new HttpExchange(this.client, call).run()
      cache?.dropFor(call.path)
      return reply
    } catch (thrown) {
      cache?.doubtFor(call.path)
      throw thrown
    }
  }

  /** What was asked ahead; nothing when that has failed. */
  private takeAnswer(call: HttpCall): Promise<HttpReply | undefined> | undefined {
    const key = this.keyOf(call)
    const answer = this.askedAhead.get(key)
    this.askedAhead.delete(key)
    return answer?.catch(ignoreFailure)
  }

  /** Also by language: who changes it gets nothing that was asked in the former one. */
  private keyOf({ method, path, queryParameters = {} }: HttpCall): string {
    const { options } = this.client
    const query = anonymousQuery(options, method, path, queryParameters)
    return [options.sessionIdentityProvider?.(), options.localeProvider?.(), path, queryText(query)].join(' ')
  }

  private async request(call: HttpCall): Promise<unknown> {
    return (await this.send(call)).data
  }
}

export const httpUtil = service<HttpUtil>('HttpUtil', () => {
  throw new Error('start-up provides the HTTP client')
})

const bookmarkPositions = '/api/v1/reader/bookmarks/:param/positions'

const isContractPath = (path: string) => /^\/api\/[A-Za-z0-9_./:-]+$/.test(path)

/** Two endpoints that the server switches on by itself, apart from all other unpublished ones. */
const isBookmarkPositionContract = (method: string, path: string) =>
  (method === 'POST' && path === bookmarkPositions) || (method === 'DELETE' && path === `${bookmarkPositions}/:param`)

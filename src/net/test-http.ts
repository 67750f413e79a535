// For unit tests: a client that talks to a local server of their own, without a network.

import { fetchTransport } from '../platform/http-fetch'
import { memoryKvStore } from '../platform/memory-kv-store'
import type { HttpOptions } from './http-options'
import { HttpUtil } from './http-util'
import { ResponseCache } from './response-cache'

type Fetch = (request: Request) => Promise<Response>

/** `testHttp(server.fetch)` is a guest; give it a `tokenProvider` to sign in. */
export const testHttp = (fetch: Fetch, options: Partial<HttpOptions> = {}): HttpUtil =>
  new HttpUtil({}, { baseUrl: 'https://api.example', transport: fetchTransport(fetch), ...options })

export const memoryResponseCache = (values?: Map<string, string>): ResponseCache =>
  new ResponseCache(memoryKvStore(values))

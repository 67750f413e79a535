// For unit tests: a client that talks to a local server of their own, without a network.

import { fetchTransport } from '../platform/http-fetch'
import type { HttpOptions } from './http-options'
import { HttpUtil } from './http-util'
import { ResponseCache } from './response-cache'

type Fetch = (request: Request) => Promise<Response>

/** `testHttp(server.fetch)` is a guest; give it a `tokenProvider` to sign in. */
export const testHttp = (fetch: Fetch, options: Partial<HttpOptions> = {}): HttpUtil =>
  new HttpUtil({}, { baseUrl: 'https://api.example', transport: fetchTransport(fetch), ...options })

export function memoryResponseCache(values = new Map<string, string>()): ResponseCache {
  return new ResponseCache({
    getString: (key) => values.get(key) ?? null,
    setString: (key, value) => void values.set(key, value),
    remove: (key) => void values.delete(key),
    keys: () => [...values.keys()],
    clearAll: () => values.clear(),
  })
}

// For unit tests of the API classes: a client that is signed in at a local server of their own.

import type { HttpUtil } from '../net/http-util'
import { testHttp } from '../net/test-http'

interface LocalServer {
  readonly fetch: (request: Request) => Promise<Response>
  readonly state: { readonly sessions: { open(userId: string): { readonly access_token: string } } }
}

/** The reader whom every local server knows. */
export const testReader = {
  userId: '547075f1-03aa-52f2-8773-8cbd7b2e1c70',
  email: 'reader@varnel.example',
  password: 'paper-and-ink',
} as const

export function signedInHttp(server: LocalServer): HttpUtil {
  const { access_token } = server.state.sessions.open(testReader.userId)
  return testHttp(server.fetch, { tokenProvider: () => access_token })
}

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

/** One who has done nothing yet: no shelf, no ratings, nobody blocked. */
export const newReaderId = '7f41b9f6-699b-5ae6-87c5-971a8cc615ca'

export function signedInHttp(server: LocalServer, userId: string = testReader.userId): HttpUtil {
  const { access_token } = server.state.sessions.open(userId)
  return testHttp(server.fetch, { tokenProvider: () => access_token })
}

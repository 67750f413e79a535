// For unit tests of the API classes: a client that is signed in at a local server of its own.

import type { LocalServer } from '../../server/local-server'
import type { HttpUtil } from '../net/http-util'
import { testHttp } from '../net/test-http'

/** The reader whom every local server knows. */
export const testReader = { userId: 'user-1', email: 'reader@varnel.example', password: 'paper-and-ink' } as const

export function signedInHttp(server: LocalServer, userId: string = testReader.userId): HttpUtil {
  const { access_token } = server.state.sessions.open(userId)
  return testHttp(server.fetch, { tokenProvider: () => access_token })
}

import { idOf } from './library/ids'
import type { LocalServer } from './local-server'

/** For tests of the server: asks it as a person of the library, or as a guest. */
export const askAs =
  ({ fetch, state }: LocalServer, person: string | null) =>
  async (method: string, path: string, body?: object) => {
    const headers = new Headers({ 'content-type': 'application/json' })
    if (person) headers.set('authorization', `Bearer ${state.sessions.open(idOf('person', person)).access_token}`)
    const request = new Request(`https://api.example/api/v1/${path}`, { method, headers, body: JSON.stringify(body) })
    const answer = await fetch(request)
    return { status: answer.status, json: answer.status === 204 ? null : await answer.json() }
  }

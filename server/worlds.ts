import type { IncomingMessage, ServerResponse } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { createControl } from './control'
import { createLocalServer, type LocalServer } from './local-server'
import { connectionLost } from './next-answers'

export interface LocalServers {
  readonly worlds: ReadonlyMap<string, LocalServer>
  middleware: (request: IncomingMessage, response: ServerResponse, next: () => void) => void
}

const place = '/local-server'

/**
 * The local server as it stands behind the page, under a path of its own. Requests that name a world in "x-local-world"
 * get a server to themselves, so that journeys run side by side. After a change of the server's code the new one is given
 * the former, so that who is signed in stays so.
 */
export function localServers(publicOrigin: string, former?: LocalServers): LocalServers {
  const worlds = new Map([...(former?.worlds ?? [])].map(([name, world]) => [name, createWorld(name, world)]))
  const worldOf = (name: string): LocalServer => {
    const world = worlds.get(name) ?? createWorld(name)
    worlds.set(name, world)
    return world
  }
  const control = createControl({ get: worldOf, forget: (name) => worlds.delete(name) })

  const answer = getRequestListener(
    async (request, { outgoing }) => {
      const { pathname, search } = new URL(request.url)
      const path = pathname.slice(place.length)
      // The API sees the address that the client meant.
      const meant = new Request(publicOrigin + path + search, request)
      if (path.startsWith('/control/')) return control.fetch(meant)
      try {
        return await worldOf(request.headers.get('x-local-world') ?? '').fetch(meant)
      } catch (thrown) {
        if (thrown !== connectionLost) throw thrown
        breakOff(outgoing as ServerResponse)
        return RESPONSE_ALREADY_SENT
      }
    },
    { overrideGlobalObjects: false },
  )

  return {
    worlds,
    middleware(request, response, next) {
      if (request.url?.startsWith(`${place}/`)) void answer(request, response)
      else next()
    },
  }
}

/** Who tries the app by hand, in the world without a name, has no inbox to look into but the terminal. */
function createWorld(name: string, former?: LocalServer): LocalServer {
  const world = createLocalServer(former?.state)
  if (name === '') world.state.codes.onSent = ({ to, code }) => console.info(`The code for ${to} is ${code}`)
  return world
}

/** A browser quietly repeats a request whose connection breaks before the first byte, so one is sent. */
function breakOff(response: ServerResponse): void {
  response.writeHead(200, { 'content-length': 2 })
  response.write('{', () => response.destroy())
}

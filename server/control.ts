import { type Context, Hono } from 'hono'
import type { LocalServer } from './local-server'

interface Worlds {
  readonly get: (name: string) => LocalServer
  readonly forget: (name: string) => void
}

/** What tests in another process tell the server behind the page. Each request speaks of the world in its header. */
export function createControl(worlds: Worlds): Hono {
  const nameIn = (c: Context) => c.req.header('x-local-world') ?? ''
  const worldOf = (c: Context) => worlds.get(nameIn(c))
  return new Hono()
    .get('/control/log', (c) => c.json(worldOf(c).log))
    .post('/control/next', async (c) => {
      const { path, ...trouble } = await c.req.json()
      worldOf(c).next(path, trouble)
      return c.body(null, 204)
    })
    .post('/control/recover', (c) => {
      worldOf(c).recover()
      return c.body(null, 204)
    })
    .put('/control/runtime', async (c) => {
      worldOf(c).state.runtime = await c.req.json()
      return c.body(null, 204)
    })
    .put('/control/newest-version', async (c) => {
      worldOf(c).state.newestVersion = await c.req.json()
      return c.body(null, 204)
    })
    .get('/control/codes', (c) => c.json(worldOf(c).state.codes.sent))
    .patch('/control/accounts/:identifier', async (c) => {
      const { accounts } = worldOf(c).state
      const account = accounts.byIdentifier(c.req.param('identifier'))
      if (!account) return c.notFound()
      return c.json(accounts.change(account.userId, await c.req.json()))
    })
    .put('/control/identity-provider', async (c) => {
      worldOf(c).state.identityProvider.enabled = await c.req.json()
      return c.body(null, 204)
    })
    .post('/control/identity-provider/tokens', async (c) =>
      c.json({ id_token: worldOf(c).state.identityProvider.issueIdToken(await c.req.json()) }),
    )
    .delete('/control/world', (c) => {
      worlds.forget(nameIn(c))
      return c.body(null, 204)
    })
}

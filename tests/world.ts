import { type APIRequestContext, type BrowserContext, test as base, type Page } from '@playwright/test'

interface Trouble {
  readonly times?: number | 'always'
  readonly delayMs?: number
  readonly status?: number
  readonly body?: 'envelope' | 'html'
  readonly drop?: 'request' | 'answer'
}

interface LoggedRequest {
  readonly method: string
  readonly path: string
  readonly headers: Readonly<Record<string, string>>
}

/** The local server as one journey has it to itself. */
export class World {
  constructor(
    private readonly request: APIRequestContext,
    readonly headers: Readonly<Record<string, string>>,
  ) {}

  /** Lets something go wrong with the next answers to requests whose path begins with the given one. */
  next = (path: string, trouble: Trouble) =>
    this.request.post(control('next'), { ...this.sent, data: { path, ...trouble } })

  /** Lets a device talk to this server; the first one does already. */
  join = (device: BrowserContext) =>
    device.route('**/local-server/**', (route) =>
      route.continue({ headers: { ...route.request().headers(), ...this.headers } }),
    )

  recover = () => this.request.post(control('recover'), this.sent)

  async log(path: string): Promise<readonly LoggedRequest[]> {
    const answer = await this.request.get(control('log'), this.sent)
    const log = (await answer.json()) as readonly LoggedRequest[]
    return log.filter((request) => request.path.startsWith(path))
  }

  /** What somebody else than the app asks of the server. */
  send = (path: string, data: object) => this.request.post(`/local-server${path}`, { ...this.sent, data })

  /** The newest code that the server has sent to an address. */
  async code(address: string): Promise<string> {
    const answer = await this.request.get(control('codes'), this.sent)
    const codes = (await answer.json()) as readonly { readonly to: string; readonly code: string }[]
    return codes.findLast(({ to }) => to === address)?.code ?? ''
  }

  private get sent() {
    return { headers: this.headers }
  }
}

const control = (command: string) => `/local-server/control/${command}`

export const test = base.extend<{ world: World }>({
  world: [
    async ({ context, request }, use, info) => {
      const headers = { 'x-local-world': `${info.testId}-${info.retry}` }
      const world = new World(request, headers)
      await world.join(context)
      await use(world)
      await request.delete(control('world'), { headers })
    },
    { auto: true },
  ],
})

export { expect } from '@playwright/test'

/** What the page marks for tests. */
export const byKey = (page: Page, key: string) => page.locator(`[data-key="${key}"]`)

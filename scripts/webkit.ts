import { type ChildProcess, spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { findWebKit } from './chromium.mjs'

// Playwright drives no WebKit of the system, so this speaks to Debian's by WebDriver.

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

interface Box {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** One window of WebKit on a screen of its own. */
export class WebKitWindow {
  private constructor(
    private readonly programs: readonly ChildProcess[],
    private readonly session: string,
    private readonly app: string,
  ) {}

  static async open(app: string): Promise<WebKitWindow> {
    const tools = findWebKit()!
    const screen = spawn(tools.screen, ['-displayfd', '3', '-screen', '0', '600x1000x24'], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    })
    const display = await new Promise<string>((resolve) =>
      screen.stdio[3]!.once('data', (no) => resolve(`${no}`.trim())),
    )
    const port = await freePort()
    const driver = spawn(tools.driver, [`--port=${port}`], {
      stdio: 'ignore',
      // On a busy machine its player of films may stop the page for good. Without one, pictures stand in for them.
      env: { ...process.env, DISPLAY: `:${display}`, GST_PLUGIN_FEATURE_RANK: 'qtdemux:NONE' },
    })
    const address = `http://127.0.0.1:${port}/session`
    const options = { binary: tools.browser, args: ['--automation'] }
    const capabilities = { alwaysMatch: { 'webkitgtk:browserOptions': options } }
    await until('the driver', () => fetch(address.replace('session', 'status')).catch(() => null))
    const { sessionId } = (await call('POST', address, { capabilities })) as { sessionId: string }
    const window = new WebKitWindow([driver, screen], `${address}/${sessionId}`, app)
    await window.send('POST', '/window/rect', { width: 420, height: 900 })
    return window
  }

  async close(): Promise<void> {
    await this.send('DELETE', '').catch(() => {})
    for (const program of this.programs) program.kill()
  }

  goto = (path: string) => this.send('POST', '/url', { url: new URL(path, this.app).href })

  reload = () => this.send('POST', '/refresh', {})

  /** Runs in the page and hands back what it returns. */
  run<Values extends readonly unknown[], T>(work: (...values: Values) => T, ...args: Values): Promise<Awaited<T>> {
    const script = `const done = arguments[arguments.length - 1]
      Promise.resolve((${work})(...arguments)).then(done, (error) => done('' + error))`
    return this.send('POST', '/execute/async', { script, args }) as Promise<Awaited<T>>
  }

  /** Where something stands that can be reached, once it stands still. */
  private placeOf = (selector: string, text: string | null) =>
    this.run(
      async (selector, text): Promise<Box | null> => {
        const find = () =>
          [...document.querySelectorAll(selector)]
            .find(
              (it) => !it.closest('[inert]') && it.getClientRects().length && (!text || it.textContent.trim() === text),
            )
            ?.getBoundingClientRect()
        const before = find()
        await new Promise((resolve) => setTimeout(resolve, 120))
        const box = find()
        const isStill = before && box && before.x === box.x && before.y === box.y
        return isStill && box.bottom <= innerHeight
          ? { x: box.x, y: box.y, width: box.width, height: box.height }
          : null
      },
      selector,
      text,
    )

  boxOf = (selector: string) => until(selector, () => this.placeOf(selector, null))

  tap = (selector: string, text: string | null = null) =>
    until(text ?? selector, async () => {
      const place = await this.placeOf(selector, text)
      if (!place) return false
      const at = { x: Math.round(place.x + place.width / 2), y: Math.round(place.y + place.height / 2) }
      const press = [
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ]
      const actions = [{ type: 'pointerMove', ...at }, ...press]
      // To the driver a new window may still be smaller than to the page.
      return this.send('POST', '/actions', { actions: [{ type: 'pointer', id: 'mouse', actions }] }).then(
        () => true,
        () => false,
      )
    })

  /** Taps a field until it has the focus, and writes into it. */
  fill = async (selector: string, text: string) => {
    await until(`the focus in ${selector}`, async () => {
      await this.tap(selector)
      return this.run((selector) => document.activeElement?.matches(selector), selector)
    })
    await this.type(text)
  }

  type = (text: string) => {
    const actions = [...text].flatMap((value) => ['keyDown', 'keyUp'].map((type) => ({ type, value })))
    return this.send('POST', '/actions', { actions: [{ type: 'key', id: 'keys', actions }] })
  }

  /** The driver's own "touch" arrives as a mouse, so what lies under the finger is told of it here. */
  drag = (from: readonly [number, number], to: readonly [number, number], hold = 0) =>
    this.run(
      async (from, to, hold) => {
        const target = document.elementFromPoint(...from)!
        const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
        const tell = (name: string, clientX: number, clientY: number) => {
          const touches = [{ identifier: 1, target, clientX, clientY }]
          const event = new Event(name, { bubbles: true, cancelable: true })
          const down = name === 'touchend' ? [] : touches
          Object.defineProperties(event, { touches: { value: down }, changedTouches: { value: touches } })
          target.dispatchEvent(event)
        }
        tell('touchstart', ...from)
        await sleep(hold)
        for (let step = 1; step <= 6; step++) {
          const at = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 6
          tell('touchmove', at(0), at(1))
          await sleep(20)
        }
        tell('touchend', ...to)
      },
      from,
      to,
      hold,
    )

  screenshot = async () => Buffer.from((await this.send('GET', '/screenshot')) as string, 'base64')

  private send = (method: string, path: string, body?: object) => call(method, this.session + path, body)
}

async function call(method: string, address: string, body?: object): Promise<unknown> {
  const answer = await fetch(address, { method, body: body && JSON.stringify(body) })
  const { value } = (await answer.json()) as { value: { message?: string; error?: string } }
  if (!answer.ok) throw new Error(`${address.split('/').pop()}: ${value.message || value.error}`)
  return value
}

/** A busy machine takes its time: at ten times its load, a book's first words have taken a minute. */
export async function until<T>(what: string, look: () => Promise<T>): Promise<Exclude<T, false | null | undefined>> {
  for (const end = Date.now() + 120_000; Date.now() < end; await wait(60)) {
    const found = await look()
    if (found) return found as Exclude<T, false | null | undefined>
  }
  throw new Error(`never came: ${what}`)
}

const freePort = () =>
  new Promise<number>((resolve) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as { port: number }
      server.close(() => resolve(port))
    })
  })

import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type Server, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test as base, expect, type Page } from '@playwright/test'
import { type PreviewServer, preview } from 'vite'
import { builtApp } from '../playwright.config'
import { idOf } from '../server/library/ids'
import { openProfileTab, startSignedIn } from './reader'
import { byKey } from './world'

/** A server of its own for the built app, which can go away and bring out another version. */
class Site {
  private readonly folder = mkdtempSync(join(tmpdir(), 'varnel-site-'))
  private server: PreviewServer | null = null
  private port = 0

  constructor() {
    cpSync(builtApp, this.folder, { recursive: true })
  }

  get address(): string {
    return `http://localhost:${this.port}`
  }

  async open(): Promise<void> {
    this.server = await preview({
      mode: 'preview',
      logLevel: 'silent',
      build: { outDir: this.folder },
      preview: { port: this.port, strictPort: this.port !== 0 },
    })
    this.port = (this.server.httpServer.address() as { port: number }).port
  }

  async close(): Promise<void> {
    const { server } = this
    this.server = null
    await server?.close()
  }

  /** Connections are taken and never answered. */
  async fallSilent(): Promise<() => void> {
    await this.close()
    const sockets = new Set<Socket>()
    const silent = createServer((socket) => void sockets.add(socket.on('error', () => {})))
    await new Promise<Server>((resolve) => silent.listen(this.port, 'localhost', () => resolve(silent)))
    return () => {
      for (const socket of sockets) socket.destroy()
      silent.close()
    }
  }

  async bringOut(title: string): Promise<void> {
    const page = join(this.folder, 'index.html')
    const worker = join(this.folder, 'service-worker.js')
    const html = readFileSync(page, 'utf8').replace(
      /<title>.*<\/title>/,
      `<title>${title}</title><meta name="edition">`,
    )
    writeFileSync(page, html)
    const digest = Buffer.from(await crypto.subtle.digest('SHA-256', Buffer.from(html)))
      .toString('hex')
      .slice(0, 16)
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(/\["","\w+"\]/, `["","${digest}"]`))
    const offer = { version_code: 2, version_name: '2.0', url: this.address, release_notes: 'Ink dries faster.' }
    await fetch(`${this.address}/local-server/control/newest-version`, {
      method: 'PUT',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(offer),
    })
  }

  remove(): void {
    rmSync(this.folder, { recursive: true })
  }
}

const test = base.extend<{ site: Site }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names from the pattern.
  site: async ({}, use) => {
    const site = new Site()
    await site.open()
    await use(site)
    await site.close()
    site.remove()
  },
  baseURL: async ({ site }, use) => use(site.address),
})

test.use({ serviceWorkers: 'allow' })
// Each starts the app several times and fetches all of it: beside other work that alone may take a minute and a half.
test.slow()

/** Some 300 files are fetched for it, and last the reader's texts. */
async function untilKept(page: Page) {
  const isKept = async () => {
    const texts = await caches.match('/assets/i18n/zh-Hans.json', { ignoreSearch: true })
    return navigator.serviceWorker.controller !== null && texts !== undefined
  }
  await expect.poll(() => page.evaluate(isKept)).toBe(true)
}

const words = (page: Page) => page.locator('[data-page-layer="/reader"] [data-key^="reader-paragraph"]').first()

test('a book opens without a network, and as soon when the network is silent', async ({ page, site }) => {
  await startSignedIn(page)
  await page.goto(`/reader?workId=${idOf('work', 'dear-former-tenant')}`)
  await expect(words(page)).toBeVisible()
  await untilKept(page)

  await site.close()
  await page.goto('/')
  await expect(words(page)).toBeVisible()

  const end = await site.fallSilent()
  await page.goto('/')
  await expect(words(page)).toBeVisible()
  end()
})

test('a newer version is offered once it lies ready, and takes over as a whole', async ({ page, site }) => {
  await startSignedIn(page)
  await untilKept(page)
  await site.bringOut('Second edition')
  await page.reload()
  await expect(page).toHaveTitle(/^Varnel/)
  const offer = byKey(page, 'app-update')
  await expect(offer).toContainText('Ink dries faster.')
  // The browser doesn't let a worker go that has something to do.
  await page.evaluate(() => void setInterval(() => fetch('/icon.svg'), 50))
  await offer.getByRole('button').first().click()
  await expect(page.locator('meta[name=edition]')).toBeAttached()
  await openProfileTab(page)
  await expect(byKey(page, 'open-settings')).toBeVisible()
})

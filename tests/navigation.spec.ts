import type { Page } from '@playwright/test'
import { openProfileTab } from './reader'
import { byKey, expect, test } from './world'

const inFront = (page: Page, route: string) => page.locator(`[data-page-layer="${route}"]:not([inert])`)

async function openLanguageSettings(page: Page) {
  await page.goto('/')
  await openProfileTab(page)
  await byKey(page, 'settings-language').getByRole('button').click()
}

test('back leads out of a sheet, then of a page, to where the reader was', async ({ page }) => {
  await openLanguageSettings(page)
  await byKey(page, 'language-ui').getByRole('button').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(inFront(page, '/profile/settings/language')).toBeVisible()
  await page.goBack()
  await expect(inFront(page, '/')).toBeVisible()
  await expect(byKey(page, 'sign-in:profileTab')).toBeVisible()
})

test('tells when the server cannot be reached, and opens once it can', async ({ page, world }) => {
  await world.next('/api/v1/client/runtime', { times: 'always', drop: 'request' })
  await page.goto('/')
  const retry = page.getByRole('button')
  await expect(retry).toBeVisible()
  await world.recover()
  await retry.click()
  await expect(inFront(page, '/')).toBeVisible()
})

test('says so when the browser gives nothing back that it has stored', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(() => {
    IDBRequest.prototype.addEventListener = () => {}
  })
  await page.goto('/')
  await page.clock.runFor(11_000)
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
})

test('explains itself when the browser may store nothing', async ({ page }) => {
  await page.addInitScript(() => {
    LockManager.prototype.request = () => Promise.reject(new DOMException('', 'SecurityError'))
  })
  await page.goto('/')
  await expect(page.getByText('Your browser keeps this site from storing anything')).toBeVisible()
})

test('the app starts by itself when the line that lost its first code is back', async ({ page }) => {
  await page.route('**/assets/main-*', (route) => route.abort(), { times: 1 })
  // Asked for ahead as well: by a first page in vain, then twice.
  await page.route('**/assets/start-*', (route) => route.abort(), { times: 6 })
  await page.goto('/')
  await expect(page.getByRole('navigation').getByRole('button')).toHaveCount(5)
  await expect(page.locator('html')).toHaveCSS('--text-unit', /rem/)
})

test('a page whose code got lost on the way comes at the next try', async ({ page }) => {
  const code = '**/language-settings-page-*.js'
  await page.route(code, (route) => route.abort())
  await openLanguageSettings(page)
  const again = inFront(page, '/profile/settings/language').getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  await page.unroute(code)
  // Firefox starts the app anew for it.
  const started = page.waitForEvent('load')
  await again.click()
  await Promise.race([started, byKey(page, 'language-ui').waitFor()])
})

test('starts the newer version when the code of a page is gone from the server', async ({ page }) => {
  await page.route('**/language-settings-page-*.js', (route) => route.fulfill({ status: 404 }))
  const newerPage = { contentType: 'text/html', body: '<script type="module" src="/assets/newer.js"></script>' }
  await page.route('/', (route) =>
    route.request().isNavigationRequest() ? route.continue() : route.fulfill(newerPage),
  )
  await openLanguageSettings(page)
  const settings = inFront(page, '/profile/settings/language')
  await expect(settings).toContainText('A new version is here')
  const started = page.waitForEvent('load')
  await settings.getByRole('button', { name: 'Try again' }).click()
  await started
})

test('a page opens by its address, and names the tab after itself', async ({ page }) => {
  await page.goto('/explore/rankings')
  const layer = page.locator('[data-page-layer="/explore/rankings"]')
  await expect(layer.getByRole('heading', { level: 1 })).toBeFocused()
  await expect(page).toHaveTitle(/^.+ · /)
})

import type { Page } from '@playwright/test'
import { agree, openProfileTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const refresh = '/api/v1/auth/refresh'
const settings = (page: Page) => byKey(page, 'open-settings').getByRole('button')

test.use({ serviceWorkers: 'allow' })
test.beforeEach(({ page }) => startSignedIn(page))

const letTokenRunOut = (page: Page) => page.context().clock.setFixedTime(Date.now() + 16 * 60_000)

/** Whether requests may outlive the page by now. */
const isPrepared = (page: Page) =>
  page.evaluate(async () => (await navigator.serviceWorker.getRegistrations()).some(({ active }) => active))

test('two tabs that start at once share one refresh, and each other’s sign-out', async ({ page, context, world }) => {
  const other = await context.newPage()
  let letGo = () => {}
  const held = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await context.route(`**${refresh}`, async (route) => {
    await held
    await route.fallback()
  })
  await letTokenRunOut(page)
  await page.reload()
  await other.goto('/')
  const tabsThatRefresh = () =>
    other.evaluate(async () => {
      const { held = [], pending = [] } = await navigator.locks.query()
      const refreshing = [...held, ...pending].filter(({ name }) => name?.startsWith('varnel.refresh'))
      return new Set(refreshing.map(({ clientId }) => clientId)).size
    })
  await expect.poll(tabsThatRefresh).toBe(2)
  letGo()
  for (const tab of [page, other]) {
    await openProfileTab(tab)
    await expect(settings(tab)).toBeVisible()
  }
  expect(await world.log(refresh)).toHaveLength(1)

  await settings(page).click()
  await settings(other).click()
  await byKey(other, 'settings-logout').click()
  await agree(other)
  await expect(byKey(page, 'sign-in:profileTab')).toBeVisible()
})

test('a reader who reloads while the app starts stays signed in', async ({ page, world }) => {
  await world.next('/api/v1', { delayMs: 500, times: 'always' })
  for (let start = 0; start < 4; start++) {
    await page.reload({ waitUntil: 'commit' })
    await page.waitForTimeout(100 + start * 200)
  }
  await world.recover()
  await page.reload()
  await openProfileTab(page)
  await expect(settings(page)).toBeVisible()
})

test('a reader who reloads while new tokens are on their way stays signed in', async ({ page, world }) => {
  await expect.poll(() => isPrepared(page)).toBe(true)
  await letTokenRunOut(page)
  await world.next(refresh, { delayMs: 1000 })
  await page.reload({ waitUntil: 'commit' })
  await expect.poll(() => world.log(refresh)).toHaveLength(1)
  await page.reload()
  await openProfileTab(page)
  await expect(settings(page)).toBeVisible()
  expect(await world.log(refresh)).toHaveLength(1)
})

test('signing out holds when the server is silent and the page is closed at once', async ({ page, world }) => {
  await settings(page).click()
  await world.next('/api/v1/auth/logout', { delayMs: 20_000 })
  await byKey(page, 'settings-logout').click()
  await agree(page)
  await expect(page.locator('[data-page-layer="/profile/settings"]')).toHaveCount(0)
  await page.reload()
  await openProfileTab(page)
  await expect(byKey(page, 'sign-in:profileTab')).toBeVisible()
  await expect.poll(() => world.log('/api/v1/auth/logout')).toHaveLength(1)
})

test('signing out also ends the tokens that are on their way, though the page is closed', async ({ page, world }) => {
  const context = page.context()
  await expect.poll(() => isPrepared(page)).toBe(true)
  await letTokenRunOut(page)
  await world.next(refresh, { delayMs: 1500 })
  const answered = context.waitForEvent('response', (response) => response.url().endsWith(refresh))
  await settings(page).click()
  await expect.poll(() => world.log(refresh)).toHaveLength(1)
  await byKey(page, 'settings-logout').click()
  await agree(page)
  await expect(page.locator('[data-page-layer="/profile/settings"]')).toHaveCount(0)
  await page.close()

  const tokens = await (await answered).json()
  await expect.poll(() => world.log('/api/v1/auth/logout')).toHaveLength(1)
  const left = await world.send(refresh, { refresh_token: tokens.refresh_token })
  expect(left.status()).toBe(401)
})

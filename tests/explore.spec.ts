import type { Page } from '@playwright/test'
import { openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const openExplore = (page: Page) => openTab(page, /^(Explore|发现)$/)

/** Rows and cards that have come. Those that stand in for them until then are called the same. */
const come = (page: Page, key: string) => page.locator(`[data-key^="${key}"]:not([inert] *)`)

/** A finger that goes from the right to the left. */
async function swipeOn(page: Page) {
  const device = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] })
  await touch('touchStart', 350)
  for (let x = 325; x >= 50; x -= 25) await touch('touchMove', x)
  await touch('touchEnd')
}

test('a guest comes from a mood to a book in three taps', async ({ page }) => {
  await page.goto('/')
  await openExplore(page)
  await byKey(page, 'explore-type-mystery').click()
  await page.locator('[data-key^="rankings-work-"]').first().click()
  await expect(page.locator('[data-page-layer="/book-detail"]')).toBeVisible()
})

test('a reader narrows the rankings with quick taps, and finds them so when they come back', async ({
  page,
  world,
}) => {
  await page.goto('/')
  await openExplore(page)
  await byKey(page, 'explore-entry-ranking').click()
  const works = come(page, 'rankings-work-')
  await expect(works.first()).toBeVisible()
  await byKey(page, 'rankings-length-filter').getByRole('button').nth(1).click()
  await byKey(page, 'rankings-period-tabs').getByRole('tab').first().click()
  await byKey(page, 'rankings-book-tag-filter').click()
  await byKey(page, 'book-tag-rail-content').click()
  await byKey(page, 'book-tag-content-mystery').click()
  await byKey(page, 'book-tag-apply').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const asked = async () => (await world.log('/api/v1/reader/rankings')).at(-1)
  const narrowed = { query: { period: '7d', length_key: 'short', content_keys: 'mystery' } }
  await expect.poll(asked).toMatchObject(narrowed)
  await expect(works.first()).toBeVisible()
  const count = await works.count()
  await works.first().click()
  await expect(page.locator('[data-page-layer="/book-detail"]')).toBeVisible()
  await page.goBack()
  await expect(works).toHaveCount(count)
})

test('each section is found as it was left, also after a turn of the phone', async ({ page }) => {
  await page.goto('/')
  await openExplore(page)
  const section = byKey(page, 'explore-findBooks').locator('..')
  await expect(come(page, 'explore-feed-card-').first()).toBeVisible()
  await section.evaluate((element) => element.scrollTo(0, 900))
  await byKey(page, 'explore-floating-ai').waitFor()
  const tabs = byKey(page, 'explore-section-tabs').getByRole('tab')
  await swipeOn(page)
  await expect(tabs.nth(1)).toHaveAttribute('aria-selected', 'true')
  await expect(come(page, 'explore-discussion-post-').first()).toBeVisible()
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(page.locator('[data-key^="explore-discover-"]').first()).toBeInViewport()
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(tabs.nth(1)).toHaveAttribute('aria-selected', 'true')
  await tabs.nth(0).click()
  expect(await section.evaluate((element) => element.scrollTop)).toBeGreaterThan(600)
})

test('a reader asks for a booklist, leaves, and saves it when they come back', async ({ page }) => {
  await startSignedIn(page)
  await openExplore(page)
  await byKey(page, 'explore-entry-ai-booklist').click()
  await byKey(page, 'ai-booklist-prompt').locator('textarea').fill('雨夜读的温柔故事')
  await byKey(page, 'ai-booklist-generate').click()
  await expect(byKey(page, 'ai-booklist-skeleton')).toBeVisible()
  await page.goBack()
  await byKey(page, 'explore-entry-ai-booklist').click()
  await byKey(page, 'ai-booklist-save').click()
  await byKey(page, 'ai-booklist-view-collection').click()
  await expect(page.locator('[data-page-layer="/booklist-detail"]')).toBeVisible()
})

test('what the device has kept shows without a network, and the rest comes with it', async ({ page, context }) => {
  await page.goto('/')
  await openExplore(page)
  await expect(come(page, 'explore-feed-card-').first()).toBeVisible()
  await context.setOffline(true)
  await byKey(page, 'explore-section-tabs').getByRole('tab').nth(1).click()
  await expect(page.locator('[data-key="list-retry"]:not([inert] *)')).toBeVisible()
  await context.setOffline(false)
  await expect(come(page, 'explore-discussion-post-').first()).toBeVisible()
})

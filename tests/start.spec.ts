import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { startSignedIn } from './reader'
import { expect, test } from './world'

/** Keeps the app's own files away from the page until they are let go. */
async function holdScripts(page: Page): Promise<() => void> {
  let letGo = () => {}
  const held = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await page.route('**/assets/*.js', async (route) => {
    await held
    await route.fallback()
  })
  return letGo
}

/** Where the blocks of a picture lie, and in which colour. */
const blocksOf = (page: Page, selector: string) =>
  page.locator(selector).evaluateAll((blocks) =>
    blocks.map((block) => {
      const { x, y, width, height } = block.getBoundingClientRect()
      return [x, y, width, height, getComputedStyle(block).backgroundColor].join(' ')
    }),
  )

for (const colorScheme of ['light', 'dark'] as const) {
  test(`the ${colorScheme} page begins with the picture that the first tab goes on with`, async ({ page, world }) => {
    await page.emulateMedia({ colorScheme })
    await world.next('/api/v1/reader/home', { delayMs: 60_000 })
    const letGo = await holdScripts(page)
    await page.goto('/', { waitUntil: 'commit' })
    await expect(page.locator('#first-picture')).toBeVisible()
    const first = await blocksOf(page, '#first-picture .card i')
    letGo()
    await expect(page.locator('#first-picture')).toHaveCount(0)
    await expect.poll(() => blocksOf(page, '[data-key="home-trial-skeleton"] [data-skeleton]')).toEqual(first)
  })
}

test('the first words are asked for once, before their page is there', async ({ page, world }) => {
  await page.route('**/assets/first-screen-*.js', async (route) => {
    await expect.poll(() => world.log('/api/v1/reader/works')).toHaveLength(1)
    await route.fallback()
  })
  await page.goto('/')
  await expect(page.locator('[data-key="home-feed"] [data-key^="reader-paragraph"]').first()).toBeVisible()
  expect(await world.log('/api/v1/reader/home')).toHaveLength(1)
  const openings = (await world.log('/api/v1/reader/works')).map(({ path }) => path)
  expect(new Set(openings).size).toBe(openings.length)
})

test('a start that leads back into a book shows nothing of the first tab', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/reader?workId=${idOf('work', 'dear-former-tenant')}`)
  const words = page.locator('[data-page-layer="/reader"] [data-key^="reader-paragraph"]').first()
  await words.waitFor()
  await page.addInitScript(watchFoot)
  await page.goto('/')
  await words.waitFor()
  expect(await page.evaluate('window.framesWithTabs')).toBe(0)
})

/** Runs in the page: counts the frames that show the main bar at its foot, or the picture of it. */
function watchFoot() {
  const seen = window as unknown as { framesWithTabs: number }
  seen.framesWithTabs = 0
  const look = () => {
    const [foot] = document.elementsFromPoint(innerWidth / 2, innerHeight - 30)
    if (foot?.closest('nav, .bar')) seen.framesWithTabs++
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}

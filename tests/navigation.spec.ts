import type { Page } from '@playwright/test'
import { expect, test } from './world'

/** The placeholder in front; those below it are out of reach. */
const inFront = (page: Page, key: string) => page.locator(`[data-page-layer]:not([inert]) [data-key="${key}"]`)
const nameInFront = (page: Page) => inFront(page, 'placeholder-name')

async function start(page: Page) {
  await page.goto('/')
  await expect(nameInFront(page)).toHaveText('/')
}

test('opens pages by name, stacks them and goes back', async ({ page }) => {
  await start(page)
  await inFront(page, 'open:/book-detail').click()
  await expect(nameInFront(page)).toHaveText('/book-detail')
  const first = await inFront(page, 'placeholder-number').innerText()
  await page.locator('[data-page-layer]:not([inert]) main').evaluate((main) => main.scrollTo(0, 300))

  await inFront(page, 'open:/book-detail').click()
  await expect(inFront(page, 'placeholder-number')).not.toHaveText(first)
  await expect(inFront(page, 'placeholder-input')).toContainText(`"from": "${first}"`)

  await page.goBack()
  await expect(inFront(page, 'placeholder-number')).toHaveText(first)
  expect(await page.locator('[data-page-layer]:not([inert]) main').evaluate((main) => main.scrollTop)).toBe(300)
  await page.keyboard.press('Escape')
  await expect(nameInFront(page)).toHaveText('/')
})

test('sends a guest to sign-in from an account page', async ({ page }) => {
  await start(page)
  await inFront(page, 'open:/profile/spending').click()
  await expect(page.locator('[data-page-layer="/login"]')).toBeVisible()
})

test('tells when the server cannot be reached, and opens once it can', async ({ page, world }) => {
  await world.next('/api/v1/client/runtime', { times: 'always', drop: 'request' })
  await page.goto('/')
  const retry = page.getByRole('button')
  await expect(retry).toBeVisible()
  await world.recover()
  await retry.click()
  await expect(nameInFront(page)).toHaveText('/')
})

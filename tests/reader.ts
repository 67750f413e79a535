import type { Page } from '@playwright/test'
import { byKey, expect } from './world'

/** By keyboard: on a busy machine a mouse may be so slow to let go that the tab is held, not tapped. */
export const openTab = (page: Page, name: RegExp | string) =>
  page.getByRole('button', { name, exact: true }).press('Enter')
export const openProfileTab = (page: Page) => openTab(page, /^(Me|我的)$/)

/** What the panel of the sign-in page takes to let somebody in. */
export async function enterPassword(page: Page, identifier: string, password: string) {
  await byKey(page, 'login-primary').click()
  await byKey(page, 'login-identifier').locator('input').fill(identifier)
  await byKey(page, 'login-password').locator('input').fill(password)
  await byKey(page, 'login-password').locator('input').press('Enter')
}

/** By keyboard as well: so soon and so near to the tap that asked, another one is taken for the second half of a double tap. */
export const agree = (page: Page) => page.getByRole('dialog').getByRole('button').first().press('Enter')

/** Starts the app for the reader whom the server knows, whose account speaks Chinese. */
export async function startSignedIn(page: Page) {
  await startOnNextDevice(page)
  // This reader has not been told of recommendations yet.
  await page.getByRole('dialog').getByRole('button', { name: '知道了' }).click()
}

/** The same on a second device: what the reader has been told is not told again. */
export async function startOnNextDevice(page: Page) {
  await page.goto('/')
  await openProfileTab(page)
  await byKey(page, 'sign-in:profileTab').click()
  await enterPassword(page, 'reader', 'paper-and-ink')
  await expect(page.locator('[data-page-layer="/login"]')).toHaveCount(0)
}

/** Brings up the bars over an open text, as a tap on the middle of the page does. They come after the first words. */
export async function showBars(page: Page) {
  await expect(byKey(page, 'reader-chrome-bottom-bar')).toBeAttached()
  await page.keyboard.press('Enter')
}

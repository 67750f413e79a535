import type { Page } from '@playwright/test'
import { enterPassword } from './reader'
import { byKey, expect, test } from './world'

/** The card in view: the ones before and behind it can't be reached. */
const card = (page: Page) =>
  page.locator('[data-key="home-feed"] [data-turns="down"] > div > div:not([inert]) > article')
const title = (page: Page) => card(page).getByRole('heading').first().innerText()
const pageNumber = (page: Page) => card(page).getByText(/^\d+ \/ \d+$/)

/** Letters that come late may give the words in view another number, which is then counted on from. */
async function turnPage(page: Page) {
  const number = async () => Number.parseInt(await pageNumber(page).innerText(), 10)
  const before = await number()
  await page.keyboard.press('ArrowRight')
  await expect.poll(number).toBe(before + 1)
}

async function swipeOn(page: Page) {
  const before = await title(page)
  await page.keyboard.press('ArrowDown')
  await expect.poll(() => title(page)).not.toBe(before)
}

test('a guest reads openings, hides one and thinks again, and goes on in another after signing in', async ({
  page,
}) => {
  await page.goto('/')
  // Before there are words, keys turn nothing.
  await expect(card(page).locator('[data-key^="reader-paragraph"]').first()).toBeVisible()
  await expect(pageNumber(page)).toHaveText(/^1 \/ ([3-9]|\d\d)/)
  await turnPage(page)
  // Keys turn the pages on also after a button has been pressed.
  await byKey(page, 'home-menu-bookshelf').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await turnPage(page)

  const hidden = await title(page)
  await byKey(page, 'home-trial-header')
    .first()
    .click({ button: 'right', position: { x: 30, y: 30 } })
  await page.getByRole('button', { name: 'Not for me' }).click()
  await expect.poll(() => title(page)).not.toBe(hidden)
  await byKey(page, 'home-dismiss-undo').click()
  await expect.poll(() => title(page)).toBe(hidden)
  // Late letters may have moved the words to another page, but never to the first.
  await expect(pageNumber(page)).toHaveText(/^[2-9] \//)

  await swipeOn(page)
  await page.keyboard.press('ArrowUp')
  await expect.poll(() => title(page)).toBe(hidden)
  const read = await card(page).getAttribute('data-key')
  await expect(async () => {
    await page.keyboard.press('ArrowRight')
    await expect(byKey(page, 'home-trial-end')).toBeVisible({ timeout: 100 })
  }).toPass()
  await byKey(page, 'home-trial-continue').click()
  await enterPassword(page, 'reader', 'paper-and-ink')
  await page.getByRole('dialog').getByRole('button', { name: '知道了' }).click()
  await expect(page.locator('[data-page-layer="/reader"] [data-chapter]').first()).toBeVisible()
  await page.goBack()
  // By now in the language of their account.
  await expect(card(page)).toHaveAttribute('data-key', read!)
  await expect.poll(() => title(page)).toMatch(/\p{Script=Han}/u)
})

test('openings that were seen are there without the server, and without any the reader can try again', async ({
  page,
  world,
}) => {
  await page.goto('/')
  await expect(pageNumber(page)).toHaveText(/^1 \//)
  const kept = await title(page)
  await world.next('/api/v1/reader', { times: 'always', drop: 'request' })
  await page.reload()
  await expect(pageNumber(page)).toHaveText(/^1 \//)
  expect(await title(page)).toBe(kept)
  await page.evaluate(async () => {
    for (const { name } of await indexedDB.databases()) if (name) indexedDB.deleteDatabase(name)
  })
  await page.reload()
  await expect(byKey(page, 'home-retry')).toBeVisible()
  await world.recover()
  await byKey(page, 'home-retry').click()
  await expect(pageNumber(page)).toHaveText(/^1 \//)
})

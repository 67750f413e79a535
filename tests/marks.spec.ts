import type { Page } from '@playwright/test'
import { chapterIdOf, idOf } from '../server/library/ids'
import { openTab, showBars, startOnNextDevice, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

// Letters between English gardeners, translated for this reader.
const book = 'leeks'
const open = (page: Page) => page.goto(`/reader?workId=${idOf('work', book)}&chapterId=${chapterIdOf(book, 1)}`)

const shown = '[data-turns] > div > div:not([inert]) [data-key^="reader-paragraph"]'
const paragraphs = (page: Page) => page.locator(`[data-page-layer="/reader"] ${shown}`)

/** Drags over the words from one paragraph in view to another. */
async function select(page: Page, from: number, to: number, among = paragraphs(page)) {
  await expect(among.nth(to)).toBeVisible()
  // While a sheet slides away, it still takes what the mouse does.
  await expect(page.locator('[role=dialog]')).toHaveCount(0)
  const [first, last] = [await among.nth(from).boundingBox(), await among.nth(to).boundingBox()]
  await page.mouse.move(first!.x + 60, first!.y + 14)
  await page.mouse.down()
  await page.mouse.move(last!.x + 120, last!.y + last!.height - 12, { steps: 4 })
  await page.mouse.up()
}

/** For keys and screen readers each mark has a button, which names it and its words. */
const highlights = (page: Page) => paragraphs(page).getByRole('button', { name: /^(划线|Highlight)/ })

test('what is highlighted stays on its words, on another device and in the original', async ({
  browser,
  page,
  world,
}) => {
  // Two devices start one after the other.
  test.slow()
  await startSignedIn(page)
  await open(page)
  await select(page, 0, 2)
  // The server makes the first one, but its answer is lost.
  await world.next('/api/v1/reader/highlights', { drop: 'answer' })
  await byKey(page, 'reader-selection-highlight').dblclick()
  await expect(page.getByText('已划线')).toBeVisible()
  await expect(highlights(page)).toHaveCount(3)
  await page.keyboard.press('ArrowRight')
  await expect(highlights(page)).toHaveCount(0)
  const marked = await paragraphs(page).first().innerText()
  await showBars(page)
  await byKey(page, 'reader-page-bookmark').click()
  await expect(page.getByText('已加书签')).toBeVisible()
  await page.close()

  const device = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  await world.join(device)
  const other = await device.newPage()
  await startOnNextDevice(other)
  await open(other)
  await expect(highlights(other)).toHaveCount(3)
  // In another language the words can't be told apart, but their paragraphs can.
  await paragraphs(other).nth(3).click()
  await byKey(other, 'reader-chrome-language').click()
  await byKey(other, 'reader-edition-source').getByRole('button').click()
  await expect(paragraphs(other).nth(1)).toContainText('slugs')
  await expect(paragraphs(other).locator('[style*="--tint"]')).toHaveCount(3)

  // From the list of all marks the book opens where each was made.
  await other.goto('/profile/notes-highlights')
  await other.getByRole('tab', { name: '书签' }).click()
  await byKey(other, 'notes-bookmark').first().click()
  await expect(paragraphs(other).first()).toHaveText(marked)
  await expect(byKey(other, 'reader-page-bookmark')).toHaveAttribute('aria-pressed', 'true')
})

test('an explanation is there when the reader comes back to a slow server', async ({ page, world }) => {
  await startSignedIn(page)
  await open(page)
  await select(page, 3, 3)
  const path = '/api/v1/reader/explanations'
  await world.next(path, { times: 'always', drop: 'answer' })
  await byKey(page, 'reader-selection-explain').dblclick()
  await expect(byKey(page, 'reader-explain-retry')).toBeVisible()
  await world.recover()
  await world.next(path, { delayMs: 2000 })
  // What the browser tells a page when the phone is taken up again.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(byKey(page, 'reader-explain-text')).toBeVisible()
  await byKey(page, 'reader-explain-close').click()
  await expect(paragraphs(page).getByRole('button', { name: /^解释/ })).toHaveCount(1)
})

test('what was explained on a card of the home page can be opened again from its words', async ({ page }) => {
  await startSignedIn(page)
  await openTab(page, '首页')
  const card = page.locator(`[data-turns="down"] > div > div:not([inert]) > article ${shown}`)
  // The guest's text makes way for one in the account's language.
  await expect(card.nth(1)).toHaveText(/\p{Script=Han}/u)
  await select(page, 1, 1, card)
  await byKey(page, 'reader-selection-explain').click()
  await expect(byKey(page, 'reader-explain-text')).toBeVisible()
  await byKey(page, 'reader-explain-close').click()
  await expect(byKey(page, 'reader-explain-text')).toHaveCount(0)
  await card.getByRole('button', { name: /^解释/ }).press('Enter')
  await expect(byKey(page, 'reader-explain-text')).toBeVisible()
})

test('words are found, shown in their place, and left again', async ({ page, world }) => {
  await startSignedIn(page)
  await open(page)
  await paragraphs(page).nth(3).click()
  await byKey(page, 'reader-chrome-directory').click()
  await byKey(page, 'reader-directory-content-search').click()
  await world.next(`/api/v1/reader/works/${idOf('work', book)}/search`, { times: 'always', drop: 'answer' })
  await byKey(page, 'reader-search-input').locator('input').fill('韭葱')
  await page.getByRole('button', { name: '重试' }).waitFor()
  await world.recover()
  await page.getByRole('button', { name: '重试' }).click()
  const hits = byKey(page, 'reader-search-results').getByRole('button')
  await expect(hits.last()).toBeVisible()
  // Who closes the search is back at the contents, and finds there what was found.
  await page.keyboard.press('Escape')
  await byKey(page, 'reader-directory-content-search').click()
  await hits.last().dblclick()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.locator('[data-page-layer="/reader"] [data-visible]')).toHaveAttribute('data-visible', 'false')
  // The last place is on the letter's last page.
  await page.getByText('此致').click()
  await page.getByRole('button', { name: '回到刚才的位置' }).click()
  await expect(paragraphs(page).first()).toContainText('哈多先生')
})

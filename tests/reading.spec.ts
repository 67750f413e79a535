import type { Page } from '@playwright/test'
import { chapterIdOf, idOf } from '../server/library/ids'
import { enterPassword, openTab, showBars, startOnNextDevice, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

// Three chapters in Chinese, free, and nobody translates them.
const book = 'dear-former-tenant'
const chapter = (no: number) => chapterIdOf(book, no)

const open = (page: Page, options = '', work = book) => page.goto(`/reader?workId=${idOf('work', work)}${options}`)

/** The words in view: a page that is being turned away from can't be reached any more. */
const pageInView = (page: Page) => page.locator('[data-page-layer="/reader"] [data-turns] > div > div:not([inert])')
const wordsInView = async (page: Page) => {
  const paragraphs = pageInView(page).locator('[data-key^="reader-paragraph"]')
  await expect(paragraphs).not.toHaveCount(0)
  return (await paragraphs.allTextContents()).join('\n')
}
const turn = async (page: Page, key: 'ArrowRight' | 'ArrowLeft' = 'ArrowRight') => {
  const before = await wordsInView(page)
  await page.keyboard.press(key)
  await expect.poll(() => wordsInView(page)).not.toBe(before)
}

test('a book opens where it was left, after a cold start and without a network', async ({ page, world }) => {
  await startSignedIn(page)
  await open(page, `&chapterId=${chapter(2)}`)
  await turn(page)
  await turn(page)
  const left = await wordsInView(page)
  await expect.poll(() => world.log('/api/v1/reader/progress')).not.toHaveLength(0)
  await page.goto('/')
  await expect.poll(() => wordsInView(page)).toBe(left)
  await world.next('/api', { times: 'always', drop: 'request' })
  await open(page)
  await expect.poll(() => wordsInView(page)).toBe(left)
})

test('a book opens again at the next start, also when its next chapter didn’t come', async ({ page, world }) => {
  await startSignedIn(page)
  await open(page)
  await wordsInView(page)
  await world.next('/api/v1/reader/', { times: 'always', drop: 'request' })
  await showBars(page)
  await byKey(page, 'reader-chrome-directory').click()
  await byKey(page, `reader-directory-entry-${chapter(3)}`).click()
  await expect(byKey(page, 'reader-action')).toBeVisible()
  await world.recover()
  await page.goto('/')
  await wordsInView(page)
})

test('another device shows on its shelf how far a book is read, and goes on from there', async ({
  page,
  browser,
  world,
}) => {
  await startSignedIn(page)
  await page.goto(`/book-detail?workId=${idOf('work', book)}`)
  await expect(byKey(page, 'book-detail-shelf')).toHaveAttribute('aria-pressed', 'false')
  await byKey(page, 'book-detail-shelf').click()
  const kept = async () => (await world.log('/api/v1/reader/bookshelf')).some(({ method }) => method !== 'GET')
  await expect.poll(kept).toBe(true)
  const places = () => world.log('/api/v1/reader/progress')
  await open(page, `&chapterId=${chapter(2)}`)
  await expect.poll(places).toHaveLength(1)
  await turn(page)
  const left = await wordsInView(page)
  const percent = await byKey(page, 'reader-progress-corner').textContent()
  await expect.poll(places).toHaveLength(2)
  await page.close()

  const device = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  await world.join(device)
  const other = await device.newPage()
  await startOnNextDevice(other)
  await openTab(other, '书架')
  const onShelf = byKey(other, `shelf-book-work:${idOf('work', book)}`)
  await expect(onShelf).toContainText(`${Math.round(Number.parseFloat(percent!))}%`)
  // The reader's own books come last, and move the others.
  await expect(other.locator('[data-key^="shelf-book-personal"]').first()).toBeVisible()
  await onShelf.press('Enter')
  await expect.poll(() => wordsInView(other)).toBe(left)
})

test('a book names the tab, and is where a screen reader begins, also in the middle of a chapter', async ({ page }) => {
  await startSignedIn(page)
  await open(page)
  await expect(page.getByRole('heading', { level: 1 }).first()).toBeFocused()
  await expect(page).toHaveTitle('致502室前任租客 · Varnel')
  await turn(page)
})

test('pages go on through the end of a chapter, and back', async ({ page }) => {
  await startSignedIn(page)
  await open(page, `&chapterId=${chapter(1)}`)
  const seen = [await wordsInView(page)]
  const isChapterStart = () => pageInView(page).locator('header').count()
  do {
    await turn(page)
    seen.push(await wordsInView(page))
  } while (!(await isChapterStart()))
  for (const words of seen.slice(0, -1).reverse()) {
    await page.keyboard.press('ArrowLeft')
    await expect.poll(() => wordsInView(page)).toBe(words)
  }
})

test('a chapter changes places with its original, and a failure with another try', async ({ page, world }) => {
  await startSignedIn(page)
  // Letters between English gardeners, translated for this reader.
  await open(page, `&chapterId=${chapterIdOf('leeks', 1)}`, 'leeks')
  await expect(pageInView(page)).toContainText(/[一-龥]{4}/)
  await world.next('/api/v1/reader/', { times: 'always', status: 500 })
  await open(page)
  await expect(byKey(page, 'reader-action')).toBeVisible()
  await world.recover()
  await byKey(page, 'reader-action').click()
  await expect(pageInView(page)).toContainText(/[一-龥]{4}/)
})

test('the table of contents finds a chapter, and the bar leads back', async ({ page }) => {
  await startSignedIn(page)
  await open(page)
  const first = await wordsInView(page)
  await showBars(page)
  await byKey(page, 'reader-chrome-directory').click()
  await byKey(page, 'reader-directory-search').locator('input').fill('3')
  await byKey(page, `reader-directory-entry-${chapter(3)}`).click()
  await expect.poll(() => wordsInView(page)).not.toBe(first)
  await byKey(page, 'reader-progress-prev').click()
  await byKey(page, 'reader-progress-prev').click()
  await expect.poll(() => wordsInView(page)).toBe(first)
})

test('a typeface is fetched to read in, and still there without its host', async ({ page, world }) => {
  await startSignedIn(page)
  await open(page, '', 'everything-in-the-house')
  await showBars(page)
  await byKey(page, 'reader-chrome-settings').click()
  await byKey(page, 'reader-settings-font-family').click()
  await byKey(page, 'reader-settings-font-literata').click()
  const isDrawn = () => expect(pageInView(page).locator('[style*="literata_"]').first()).toBeVisible()
  await isDrawn()
  await world.next('/fonts', { times: 'always', drop: 'request' })
  await page.reload()
  await isDrawn()
})

test('a guest who signs in where a preview ends reads on in one reader', async ({ page }) => {
  // Two chapters, the first of them free.
  await open(page, `&chapterId=${chapterIdOf('itch', 2)}`, 'itch')
  await byKey(page, 'reader-trial-end-login-continue').click()
  await enterPassword(page, 'reader', 'paper-and-ink')
  await expect(byKey(page, 'reader-trial-end-back')).toBeVisible()
  await expect(page.locator('[data-page-layer="/reader"]')).toHaveCount(1)
})

test('a bubble behind a paragraph opens its talk, and counts on at once', async ({ page }) => {
  await startSignedIn(page)
  await open(page, `&chapterId=${chapterIdOf('lamp-river', 1)}`, 'lamp-river')
  const bubble = pageInView(page).locator('[data-key^="reader-comment-bubble"]').first()
  await expect(bubble).toContainText('128')
  await bubble.click()
  await byKey(page, 'comment-input').locator('textarea').fill('灯也会冷吗？')
  await byKey(page, 'comment-send').click()
  await expect(page.getByRole('dialog')).toContainText('灯也会冷吗？')
  await page.keyboard.press('Escape')
  await expect(bubble).toContainText('129')
  // The bubble has the focus again, and keys still turn the pages.
  await turn(page)
})

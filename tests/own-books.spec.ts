import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { testEpub } from '../server/own-books/test-epub'
import { enterPassword, openProfileTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const openShelf = (page: Page) => page.getByRole('button', { name: '书架' }).click()
const ownBook = (page: Page, title: string) =>
  page.locator('[data-key^="shelf-book-personal"]').filter({ hasText: title })
const bringBook = async (page: Page, from: 'file' | 'friend') => {
  await byKey(page, 'personal-library-import').click()
  const ways = page.getByRole('dialog').getByRole('button')
  await ways.nth(from === 'file' ? 0 : 1).click()
}

test('a file becomes a book while its reader looks elsewhere, and opens without a network', async ({ page, world }) => {
  await startSignedIn(page)
  await openShelf(page)
  await bringBook(page, 'file')
  const chooser = page.waitForEvent('filechooser')
  await byKey(page, 'personal-library-pick').click()
  await (await chooser).setFiles({ name: 'lighthouse.epub', mimeType: 'application/epub+zip', buffer: testEpub() })
  await page.goBack()
  const book = ownBook(page, 'lighthouse')
  await expect(book).toBeVisible()
  const fetched = async () =>
    (await world.log('/api/v1/reader/library/books')).filter(({ path }) => path.includes('/units/'))
  await expect.poll(async () => (await fetched()).length).toBeGreaterThan(1)

  await world.next('/api', { times: 'always', drop: 'request' })
  await page.goto('/')
  await openShelf(page)
  await book.click()
  await expect(page.getByText('The lamp burns')).toBeVisible()
})

test('a friend reads along with a code until the book is taken back', async ({ page, browser, world }) => {
  await startSignedIn(page)
  await page.goto(`/shelf/personal-library/book?bookId=${idOf('own-book', 'ferry-log')}`)
  const share = () => byKey(page, 'personal-library-share').click()
  const agree = () => page.getByRole('dialog').last().getByRole('button').first().click()
  await share()
  await byKey(page, 'personal-library-share-generate').click()
  await agree()
  const code = await byKey(page, 'personal-library-share-code').innerText()

  const device = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  await world.join(device)
  const friend = await device.newPage()
  await friend.goto('/')
  await openProfileTab(friend)
  await byKey(friend, 'sign-in:profileTab').click()
  await enterPassword(friend, 'empty', 'paper-and-ink')
  // This reader has not been told of recommendations yet.
  await friend.getByRole('dialog').getByRole('button', { name: '知道了' }).click()
  await openShelf(friend)
  await bringBook(friend, 'friend')
  await byKey(friend, 'personal-library-accept-input').locator('textarea').fill(code)
  await byKey(friend, 'personal-library-accept-submit').click()
  await expect(byKey(friend, 'personal-library-shared-by')).toContainText('林晚')

  await byKey(page, 'personal-library-share-members').click()
  await byKey(page, 'personal-library-share-close').click()
  await agree()
  await expect(page.getByText('已停止共读')).toBeVisible()
  await friend.locator('[data-key^="personal-library-unit-"]').first().click()
  await expect(friend.getByText('这本书不再和你共享了')).toBeVisible()
  await friend.goto('/')
  await openShelf(friend)
  await expect(ownBook(friend, 'The Ferry Log')).toHaveCount(0)
})

import { idOf } from '../server/library/ids'
import { testEpub } from '../server/own-books/test-epub'
import { openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

/** Runs in the page: how many chapters of own books the device has. That they were asked for doesn't say so. */
async function countUnits(): Promise<number> {
  const asked = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => {
      request.onsuccess = () => resolve(request.result)
    })
  const { name } = (await indexedDB.databases()).find((it) => it.name?.startsWith('varnel_account_files'))!
  const database = await asked(indexedDB.open(name!))
  const [table] = database.objectStoreNames
  const keys = await asked(database.transaction(table!).objectStore(table!).getAllKeys())
  database.close()
  return keys.filter((key) => /^size:.*\/source\//.test(`${key}`)).length
}

test('a file becomes a book while its reader looks elsewhere, and opens without a network', async ({ page, world }) => {
  await startSignedIn(page)
  await openTab(page, '书架')
  await byKey(page, 'personal-library-import').click()
  await page.getByRole('button', { name: '导入文件' }).click()
  const chooser = page.waitForEvent('filechooser')
  await byKey(page, 'personal-library-pick').click()
  await (await chooser).setFiles({ name: 'lighthouse.epub', mimeType: 'application/epub+zip', buffer: testEpub() })
  await page.goBack()
  const book = page.locator('[data-key^="shelf-book-personal"]').filter({ hasText: 'lighthouse' })
  await expect(book).toBeVisible()
  await expect.poll(() => page.evaluate(countUnits)).toBe(2)

  await world.next('/api', { times: 'always', drop: 'request' })
  await page.goto('/')
  await openTab(page, '书架')
  await book.press('Enter')
  await expect(page.getByText('The lamp burns')).toBeVisible()

  // Its own page leads back to where the reader is.
  const words = page.locator('[data-page-layer="/shelf/personal-library/reader"] [data-turns] > div > div:not([inert])')
  await page.keyboard.press('ArrowRight')
  await expect(words).not.toContainText('The lamp burns')
  // What others say at the chapter's end can't be had now, which the page may learn late.
  const text = async () => (await words.innerText()).split('本章完')[0]
  const left = await text()
  const bookId = (await book.getAttribute('data-key'))!.split(':')[1]
  await page.goto(`/shelf/personal-library/book?bookId=${bookId}`)
  await byKey(page, 'personal-library-read').click()
  await expect.poll(text).toBe(left)
})

test('the code for a friend is on the clipboard once the server has said that it works', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await startSignedIn(page)
  await page.goto(`/shelf/personal-library/book?bookId=${idOf('own-book', 'ferry-log')}`)
  await byKey(page, 'personal-library-share').click()
  await byKey(page, 'personal-library-share-generate').click()
  await page.getByRole('button', { name: '同意并继续' }).click()
  const message = await byKey(page, 'personal-library-share-code').innerText()
  await byKey(page, 'personal-library-share-copy').click()
  await expect(page.getByText('已复制')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(message)
})

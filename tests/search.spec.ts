import { openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

test('a reader writes Chinese, goes through the books found, opens one and comes back to its row', async ({
  page,
  world,
}) => {
  await startSignedIn(page)
  await openTab(page, '发现')
  await page.getByRole('button', { name: /^搜索/ }).first().click()
  const asked = async () =>
    (await world.log('/api/v1/reader/search')).filter(({ path }) => path.endsWith('/search')).length
  const input = byKey(page, 'search-input').locator('input')
  await input.click()
  const device = await page.context().newCDPSession(page)
  await device.send('Input.imeSetComposition', { text: 'de', selectionStart: 2, selectionEnd: 2 })
  // The Enter that ends a composition is told with this code.
  await device.send('Input.dispatchKeyEvent', { type: 'keyDown', key: 'Enter', windowsVirtualKeyCode: 229 })
  await device.send('Input.insertText', { text: '的' })
  await expect(input).toHaveValue('的')
  expect(await asked()).toBe(0)
  await input.press('Enter')
  await page.getByRole('tab').nth(1).click()

  const works = page.locator('[data-key^="search-work-"]:not([inert] *)')
  await expect(works.first()).toBeVisible()
  await expect(async () => {
    await works.last().scrollIntoViewIfNeeded()
    expect(await asked()).toBeGreaterThan(1)
  }).toPass({ intervals: [50] })
  // More rows may come meanwhile: the last one is another then.
  const name = (await works.last().getAttribute('data-key'))!
  await byKey(page, name).click()
  await expect(page.locator('[data-page-layer="/book-detail"]')).toBeVisible()
  await page.goBack()
  await expect(byKey(page, name)).toBeInViewport()
})

test('a book that is not there is asked for once, also on a bad line', async ({ page, world }) => {
  await startSignedIn(page)
  await openTab(page, '发现')
  await page.getByRole('button', { name: /^搜索/ }).first().click()
  const input = byKey(page, 'search-input').locator('input')
  await world.next('/api/v1/reader/search', { status: 500, times: 'always' })
  await input.fill('没有这本书')
  await input.press('Enter')
  await expect(byKey(page, 'search-retry')).toBeVisible()
  await world.recover()
  await byKey(page, 'search-retry').click()
  await byKey(page, 'search-wish').click()
  await expect(byKey(page, 'book-wish-title').locator('input')).toHaveValue('没有这本书')
  await world.next('/api/v1/reader/book-wishes', { drop: 'answer' })
  await byKey(page, 'book-wish-submit').dblclick()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const keys = (await world.log('/api/v1/reader/book-wishes')).map(({ headers }) => headers['idempotency-key'])
  expect(new Set(keys).size).toBe(1)
})

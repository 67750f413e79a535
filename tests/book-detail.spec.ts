import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const open = (page: Page, work: string) => page.goto(`/book-detail?workId=${idOf('work', work)}`)
const layer = (page: Page, route: string) => page.locator(`[data-page-layer="${route}"]`)
const reviewWith = (page: Page, text: string) => page.locator('article', { hasText: text })

test('a reader reads a work in one tap, then rates it, says why, thinks better of it and answers others', async ({
  page,
}) => {
  await startSignedIn(page)
  await open(page, 'drum-still-beating')
  await byKey(page, 'book-detail-read').click()
  await expect(layer(page, '/reader').locator('[data-key^="reader-paragraph"]:visible')).not.toHaveCount(0)
  await page.goBack()

  await byKey(page, 'book-detail-write-review').click()
  // A tap on the page as it comes in would pass for the second half of the one that asked for it.
  await byKey(page, 'write-review').press('Enter')
  await byKey(page, 'star-4').click()
  await byKey(page, 'book-rate-review').locator('textarea').fill('鼓声停的地方最好。')
  await byKey(page, 'book-rate-publish').click()
  const own = reviewWith(page, '鼓声停的地方最好。')
  await own.getByRole('button', { name: '编辑' }).click()
  await expect(byKey(page, 'star-4')).toHaveAttribute('aria-pressed', 'true')
  await byKey(page, 'book-rate-review').locator('textarea').fill('鼓声停下的那一页最好。')
  await byKey(page, 'book-rate-publish').click()
  await expect(reviewWith(page, '鼓声停下的那一页最好。')).toBeVisible()
  await expect(own).toHaveCount(0)

  await reviewWith(page, '三星。第一颗给开头').getByRole('button', { name: '回复' }).last().click()
  await byKey(page, 'comment-input').locator('textarea').fill('狗会有名字的。')
  await byKey(page, 'comment-send').click()
  await expect(reviewWith(page, '狗会有名字的。')).toBeVisible()
  await page.goBack()
  await expect(byKey(page, 'write-review')).toBeVisible()
  await page.goBack()
  await expect(layer(page, '/book-detail/reviews')).toHaveCount(0)
  await expect(byKey(page, 'book-detail-rating')).toContainText('4 条书评')
})

test('a work shows in a sheet over the feed as well, where its head stays in sight', async ({ page }) => {
  await page.goto('/')
  await byKey(page, 'home-trial-header').first().press('Enter')
  const sheet = page.getByRole('dialog')
  await sheet.locator('[data-key="book-detail-rating"]').scrollIntoViewIfNeeded()
  await expect(byKey(page, 'book-detail-read')).toBeInViewport()
  await page.keyboard.press('Escape')
  await expect(sheet).toHaveCount(0)
})

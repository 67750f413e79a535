import type { Page } from '@playwright/test'
import { startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const flow = (page: Page) => page.locator('[data-page-layer="/create-center/publish-flow"]')
/** By the keyboard: the second of two quick taps would be dropped. */
const goOn = (page: Page) => byKey(page, 'publish-flow-next').press('Enter')

test('a work is published once, though the answer got lost and the app was closed', async ({ page, world }) => {
  await startSignedIn(page)
  await page.getByRole('button', { name: '创作', exact: true }).click()
  await byKey(page, 'create-center-publish').click()
  await byKey(page, 'publish-flow-title-input').locator('textarea').fill('第一盏灯')
  await byKey(page, 'publish-flow-body-input').locator('textarea').fill('灯亮了。')
  await goOn(page)
  await expect(flow(page).getByRole('heading', { name: '第一盏灯' })).toBeVisible()
  await goOn(page)
  await byKey(page, 'book-tag-pick-form-novel').click()
  await byKey(page, 'book-tag-pick-content-mystery').click()
  await goOn(page)
  await goOn(page)
  await expect(flow(page)).toContainText('请先确认你有权发布')
  await byKey(page, 'publish-flow-previous').click()
  await byKey(page, 'publish-flow-declaration').click()
  await goOn(page)

  await world.next('/api/v1/author/publish', { drop: 'answer', times: 'always' })
  await goOn(page)
  await expect.poll(async () => (await world.log('/api/v1/author/publish')).length).toBeGreaterThan(0)
  await world.recover()
  await page.reload()
  await page.getByRole('button', { name: '创作', exact: true }).click()
  await byKey(page, 'create-center-open-drafts').click()
  await page.locator('[data-page-layer="/create-center/drafts"]').getByText('第一盏灯').click()
  await goOn(page)
  await expect(flow(page)).toContainText('作品已发布')
  const sent = await world.log('/api/v1/author/publish')
  expect(new Set(sent.map(({ headers }) => headers['idempotency-key'])).size).toBe(1)
})

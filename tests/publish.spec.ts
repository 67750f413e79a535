import type { Page } from '@playwright/test'
import { openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const flow = (page: Page) => page.locator('[data-page-layer="/create-center/publish-flow"]')
/** By the keyboard: the second of two quick taps would be dropped. */
const goOn = (page: Page) => byKey(page, 'publish-flow-next').press('Enter')

/** The keyboard comes up, or goes. */
const cover = (page: Page, height: number) =>
  page.evaluate((covered) => {
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - covered, configurable: true })
    visualViewport!.dispatchEvent(new Event('resize'))
  }, height)

test('a work is published once, though the answer got lost and the app was closed', async ({ page, world }) => {
  await startSignedIn(page)
  await openTab(page, '创作')
  await byKey(page, 'create-center-publish').click()
  await byKey(page, 'publish-flow-title-input').locator('textarea').fill('第一盏灯')
  await byKey(page, 'publish-flow-body-input').locator('textarea').fill('灯亮了。')
  await goOn(page)
  await expect(flow(page).getByRole('heading', { name: '第一盏灯' })).toBeVisible()
  await goOn(page)

  // The way on stays in sight while somebody writes, and is the larger of the two.
  await cover(page, 300)
  const boxOf = async (name: string) => (await byKey(page, `publish-flow-${name}`).boundingBox())!
  await expect.poll(async () => (await boxOf('next')).y).toBeLessThan(844 - 300 - 44)
  expect((await boxOf('next')).width).toBeGreaterThan((await boxOf('previous')).width)
  await cover(page, 0)

  await byKey(page, 'book-tag-pick-form-novel').click()
  await byKey(page, 'book-tag-pick-content-mystery').click()
  await goOn(page)
  // Said where it can be put right.
  await expect(page.getByText('请先确认你有权发布')).toBeVisible()
  await expect(byKey(page, 'publish-flow-declaration')).toBeInViewport()
  await byKey(page, 'publish-flow-declaration').click()
  await goOn(page)

  await world.next('/api/v1/author/publish', { drop: 'answer', times: 'always' })
  await goOn(page)
  await expect.poll(async () => (await world.log('/api/v1/author/publish')).length).toBeGreaterThan(0)
  // The page would send it again before it is gone.
  await page.goto('about:blank')
  await world.recover()
  await page.goto('/')
  await openTab(page, '创作')
  await byKey(page, 'create-center-open-drafts').click()
  await page.locator('[data-page-layer="/create-center/drafts"]').getByText('第一盏灯').click()
  await goOn(page)
  await expect(flow(page)).toContainText('作品已发布')
  const sent = await world.log('/api/v1/author/publish')
  expect(new Set(sent.map(({ headers }) => headers['idempotency-key'])).size).toBe(1)
})

import type { Page } from '@playwright/test'
import { agree, enterPassword, openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const title = (page: Page) => byKey(page, 'creator-work-chapter-title-input').locator('textarea')
const words = (page: Page) => byKey(page, 'creator-work-chapter-body-input').locator('textarea')

/** The only story that goes on. */
const serial = (page: Page) => page.locator('[data-key^="update-serial-work-"]').filter({ hasText: '纸船客栈' })

async function openSerial(page: Page) {
  await openTab(page, '创作')
  await byKey(page, 'create-center-update-serial').click()
  await serial(page).click()
}

test('a chapter outlives its tab, is written in one tab at a time, and is published once', async ({
  page,
  context,
  world,
}) => {
  await startSignedIn(page)
  await openSerial(page)
  await title(page).fill('第四只船')
  await words(page).fill('雨停了。')
  await page.waitForTimeout(1000)

  const other = await context.newPage()
  await other.goto('/')
  await openSerial(other)
  await expect(words(other)).toHaveValue('雨停了。')
  await expect(words(other)).toBeDisabled()
  await byKey(other, 'draft-take-over').click()
  await words(other).fill('雨停了。船也停了。')
  await expect(words(page)).toBeDisabled()
  await page.close()
  await other.waitForTimeout(1000)
  await other.reload()
  await openSerial(other)
  await expect(words(other)).toHaveValue('雨停了。船也停了。')

  await world.next('/api/v1/author/works/', { drop: 'answer' })
  await byKey(other, 'creator-work-chapter-submit').click()
  await agree(other)
  await expect(words(other)).toHaveCount(0)
  await expect(serial(other)).toContainText('4 章')
})

test('an essay that isn’t published is left only on purpose', async ({ page }) => {
  await startSignedIn(page)
  await openTab(page, '创作')
  await byKey(page, 'create-center-essay').click()
  await byKey(page, 'essay-compose-body').locator('textarea').fill('读到灯亮。')
  await page.goBack()
  await page.getByRole('button', { name: '继续写' }).click()
  await expect(byKey(page, 'essay-compose-body').locator('textarea')).toHaveValue('读到灯亮。')
  await byKey(page, 'essay-compose-publish').click()
  await expect(page.locator('[data-page-layer="/essay-detail"]')).toContainText('读到灯亮。')
})

test('an essay waits for an author whose session ends while they write', async ({ page, world }) => {
  await startSignedIn(page)
  await openTab(page, '创作')
  await byKey(page, 'create-center-essay').click()
  const essay = byKey(page, 'essay-compose-body').locator('textarea')
  await essay.fill('读到灯亮。')
  await world.next('/api/v1', { status: 401, times: 'always' })
  await byKey(page, 'essay-compose-publish').click()
  await expect(page.locator('[data-page-layer="/login"]')).toBeVisible()
  await world.recover()
  await enterPassword(page, 'reader', 'paper-and-ink')
  await expect(essay).toHaveValue('读到灯亮。')
})

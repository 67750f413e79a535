import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { openProfileTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const dialogButton = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name })
const row = (page: Page, key: string) => byKey(page, key).getByRole('button')
const closed = (page: Page, route: string) => expect(page.locator(`[data-page-layer="${route}"]`)).toHaveCount(0)

async function openSettings(page: Page) {
  await openProfileTab(page)
  await row(page, 'open-settings').click()
}

test.beforeEach(async ({ page }) => {
  await startSignedIn(page)
  await openSettings(page)
})

test('theme and language change at once, and are still there after a reload', async ({ page }) => {
  const root = page.locator(':root')
  await page.getByRole('tab', { name: '深色' }).click()
  await expect(root).toHaveAttribute('data-theme', 'dark')
  await row(page, 'settings-language').click()
  await row(page, 'language-ui').click()
  await dialogButton(page, '英语').click()
  await expect(page.getByRole('heading', { name: 'Language' })).toBeVisible()
  await page.goBack()
  await expect(byKey(page, 'settings-language')).toContainText('简体中文 / English')

  await page.reload()
  await expect(root).toHaveAttribute('data-theme', 'dark')
  await openSettings(page)
  await expect(page.getByRole('tab', { name: 'Dark' })).toHaveAttribute('aria-selected', 'true')
})

test('a reader reports somebody, blocks them, and thinks better of it', async ({ page }) => {
  await page.goto(`/user-home?userId=${idOf('person', 'shen-du')}`)
  await page.getByRole('button', { name: '举报', exact: true }).click()
  await row(page, 'safety-reason').click()
  await dialogButton(page, '垃圾信息').click()
  await byKey(page, 'safety-details').locator('textarea').fill('到处发广告')
  await byKey(page, 'safety-submit').click()
  await expect(byKey(page, 'safety-reports')).toContainText('账号 · 垃圾信息')
  await byKey(page, 'safety-block').click()
  await closed(page, '/user-home')

  await openSettings(page)
  await row(page, 'settings-blocked-users').click()
  const blocked = byKey(page, 'safety-blocked').getByRole('button', { name: '取消屏蔽' })
  await expect(blocked).toHaveCount(3)
  await blocked.last().click()
  await expect(blocked).toHaveCount(2)
})

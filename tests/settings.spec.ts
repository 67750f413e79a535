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

/** Looks at switches of a page of the settings, one of which may be turned before. */
async function switches(page: Page, name: string, keys: readonly string[], turned?: string) {
  await page.getByRole('button', { name, exact: true }).click()
  await expect(byKey(page, keys[0]!)).toBeVisible()
  if (turned) {
    const before = await byKey(page, turned).getAttribute('aria-checked')
    await byKey(page, turned).click()
    await expect(byKey(page, turned)).not.toHaveAttribute('aria-checked', before!)
  }
  // Taps are taken again once the server has the last one.
  await expect(byKey(page, keys[0]!)).toBeEnabled()
  const states = await Promise.all(keys.map((key) => byKey(page, key).getAttribute('aria-checked')))
  await page.goBack()
  return states
}

test('what is set changes at once, and is still there after a reload', async ({ page }) => {
  const root = page.locator(':root')
  await page.getByRole('tab', { name: '深色' }).click()
  await expect(root).toHaveAttribute('data-theme', 'dark')
  await row(page, 'settings-language').click()
  await row(page, 'language-ui').click()
  await dialogButton(page, '英语').click()
  await expect(page.getByRole('heading', { name: 'Language' })).toBeVisible()
  await page.goBack()
  await expect(byKey(page, 'settings-language')).toContainText('简体中文 / English')

  const news = ['notifications-interactions', 'notifications-updates']
  const strangers = ['privacy-direct-message-accept']
  const chosen = [
    await switches(page, 'Notifications', news, news[0]),
    await switches(page, 'Privacy', strangers, strangers[0]),
  ]

  await page.reload()
  await expect(root).toHaveAttribute('data-theme', 'dark')
  await openSettings(page)
  await expect(page.getByRole('tab', { name: 'Dark' })).toHaveAttribute('aria-selected', 'true')
  expect([await switches(page, 'Notifications', news), await switches(page, 'Privacy', strangers)]).toEqual(chosen)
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

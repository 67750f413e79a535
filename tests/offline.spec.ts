import { openProfileTab, openTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

test('a guest looks around, also when the server was away at first', async ({ page, world }) => {
  await world.next('/api', { times: 'always', drop: 'request' })
  await page.goto('/')
  const again = page.getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  await world.recover()
  await again.click()
  await openTab(page, 'Shelf')
  await expect(byKey(page, 'sign-in:shelfTab')).toBeVisible()
  await openProfileTab(page)
  await byKey(page, 'settings-language').getByRole('button').click()
  await byKey(page, 'language-ui').getByRole('button').click()
  await page.getByRole('dialog').getByRole('button', { name: '简体中文' }).click()
  await expect(page.getByRole('heading', { name: '语言' })).toBeVisible()
})

test('a reader finds the account on the device while the server is away', async ({ page, world }) => {
  const banner = page.getByText('当前离线')
  const settings = byKey(page, 'open-settings').getByRole('button')
  const name = byKey(page, 'settings-edit-profile')
  const lookAtSettings = async () => {
    await settings.click()
    await expect(name).toContainText('林晚')
    await page.goBack()
  }
  await startSignedIn(page)
  await lookAtSettings()
  await expect(banner).toHaveCount(0)

  // The token for requests has run out as well. An answer that came while the clock is being set would seem ancient.
  await page.goto('about:blank')
  await page.clock.setFixedTime(Date.now() + 16 * 60_000)
  await world.next('/api', { times: 'always', drop: 'request' })
  await page.goto('/')
  await openProfileTab(page)
  await lookAtSettings()
  await expect(banner).toBeVisible()

  await world.recover()
  await lookAtSettings()
  await expect(banner).toHaveCount(0)
})

import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { enterPassword, openProfileTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const field = (page: Page) => byKey(page, 'direct-message-input').locator('textarea')
const list = (page: Page) => byKey(page, 'direct-message-list')
const chatWith = (person: string) => `/direct-message?peerUserId=${idOf('person', person)}`

async function say(page: Page, text: string) {
  await field(page).fill(text)
  await byKey(page, 'direct-message-send').click()
}

test('two readers talk, and lose nothing on a bad line', async ({ page, browser, world }) => {
  // Two devices start one after the other.
  test.slow()
  await startSignedIn(page)
  await page.goto(chatWith('zhou-buyi'))
  await say(page, '你读完《灯河》了吗？')
  await expect(list(page).getByText('你读完《灯河》了吗？')).toBeVisible()
  // The keyboard stays for the next one.
  await expect(field(page)).toBeFocused()

  const device = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  await world.join(device)
  const other = await device.newPage()
  await other.goto('/')
  await openProfileTab(other)
  await byKey(other, 'sign-in:profileTab').click()
  await enterPassword(other, 'frozen', 'paper-and-ink')
  await expect(other.locator('[data-page-layer="/login"]')).toHaveCount(0)
  await other.goto('/home/notification-center')
  await byKey(other, 'dm-requests').click()
  await other.getByRole('button', { name: '你读完《灯河》了吗？' }).last().click()
  await expect(list(other).getByText('你读完《灯河》了吗？')).toBeVisible()

  await world.next('/api/v1/reader/direct-messages/messages', { drop: 'answer' })
  const page61 = Array.from({ length: 30 }, (_, line) => `第 ${line + 1} 行`).join('\n')
  for (const text of ['先抄一段给你：', page61, page61, '抄完了。']) await say(other, text)
  await expect(list(page).getByText('抄完了。')).toBeVisible()
  await expect(list(other).getByText('先抄一段给你：')).toHaveCount(1)

  // Whoever reads something older is not torn away from it.
  await list(page).evaluate((element) => element.scrollTo(0, 0))
  await say(other, '你呢？')
  await byKey(page, 'direct-message-new-messages').click()
  await expect(list(page).getByText('你呢？')).toBeInViewport()
  await expect(byKey(page, 'direct-message-new-messages')).toHaveCount(0)
})

test('older messages come in above what the reader sees', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(chatWith('mi-xiaoman'))
  const lines = list(page).locator('[data-index]')
  await expect(lines.last()).toBeInViewport()
  // Whatever takes room from below leaves the newest message in sight.
  await byKey(page, 'direct-message-more-actions').click()
  await expect(byKey(page, 'direct-message-camera')).toBeInViewport({ ratio: 1 })
  await expect(lines.last()).toBeInViewport({ ratio: 1 })
  await page.goBack()
  const heightBefore = await list(page).evaluate((element) => element.scrollHeight)
  await list(page).evaluate((element) => element.scrollTo(0, 200))
  const seen = () =>
    list(page).evaluate(async (element) => {
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      const { top } = element.getBoundingClientRect()
      const line = [...element.querySelectorAll('[data-index]')].find(
        (it) => it.getBoundingClientRect().bottom > top + 50,
      )!
      return [line.textContent, Math.round(line.getBoundingClientRect().top)]
    })
  // Lines that come into sight for the first time have yet to find their height.
  let before = await seen()
  await expect(async () => {
    const earlier = before
    before = await seen()
    expect(before).toEqual(earlier)
  }).toPass()
  await expect.poll(() => list(page).evaluate((element) => element.scrollHeight)).toBeGreaterThan(heightBefore)
  expect(await seen()).toEqual(before)
})

test('a session that runs out leads back to the conversation, with what was being written', async ({ page, world }) => {
  await startSignedIn(page)
  await page.goto(chatWith('shen-du'))
  await field(page).fill('周六见，下雨就')
  await world.next('/api/v1/auth/refresh', { status: 401, times: 'always' })
  await world.next('/api/v1/reader/direct-messages', { status: 401 })
  await expect(page.locator('[data-page-layer="/login"]')).toBeVisible()
  await world.recover()
  await enterPassword(page, 'reader', 'paper-and-ink')
  await expect(field(page)).toHaveValue('周六见，下雨就')
})

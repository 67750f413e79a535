import type { Page } from '@playwright/test'
import { agree, enterPassword, openProfileTab, startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const field = (page: Page, key: string) => byKey(page, key).locator('input')
const invitation = (page: Page) => byKey(page, 'sign-in:profileTab')
const signInPage = (page: Page) => page.locator('[data-page-layer="/login"]')

async function signIn(page: Page, identifier: string, password: string) {
  await enterPassword(page, identifier, password)
  await expect(signInPage(page)).toHaveCount(0)
}

async function confirmAge(page: Page) {
  await byKey(page, 'age-band-sheet').getByText('18').click()
  await byKey(page, 'age-band-confirm').click()
}

async function signOut(page: Page) {
  await byKey(page, 'open-settings').click()
  await byKey(page, 'settings-logout').click()
  await agree(page)
  await expect(page.locator('[data-page-layer="/profile/settings"]')).toHaveCount(0)
}

test.beforeEach(({ page }) => page.goto('/'))

test('a reader opens an account with a code, says what they like and signs in again', async ({ page, world }) => {
  const [email, password] = ['new@varnel.example', 'ink-and-paper']
  await openProfileTab(page)
  await invitation(page).click()
  await byKey(page, 'login-switch-mode').click()
  await field(page, 'login-identifier').fill(email)
  await byKey(page, 'login-verification-code').getByRole('button').click()
  await expect.poll(() => world.code(email)).not.toBe('')
  await field(page, 'login-verification-code').fill(await world.code(email))
  await field(page, 'login-password').fill(password)
  await byKey(page, 'login-terms-agreement').getByRole('checkbox').click()
  // Where the finger has just tapped, a quick machine opens the next question.
  await byKey(page, 'login-primary').press('Enter')
  await confirmAge(page)
  await expect(signInPage(page)).toHaveCount(0)
  await page.reload()
  // A film may come first.
  await expect(byKey(page, 'onboarding-languages')).toBeEnabled()
  await byKey(page, 'onboarding-languages').press('Enter')
  await page.locator('[data-key^="onboarding-interest-"]').first().click()
  await byKey(page, 'onboarding-done').click()
  await openProfileTab(page)

  await signOut(page)
  await openProfileTab(page)
  await invitation(page).click()
  await signIn(page, email, password)
  await expect(byKey(page, 'open-settings')).toBeVisible()
})

test('a reader who forgot the password sets a new one and signs in with it', async ({ page, world }) => {
  const [email, password] = ['reader@varnel.example', 'tea-and-paper']
  await openProfileTab(page)
  await invitation(page).click()
  await byKey(page, 'login-primary').click()
  await expect(field(page, 'login-identifier')).toBeVisible()
  // The button is still on its way down while the form unfolds.
  await expect(async () => {
    await byKey(page, 'login-primary').click()
    await expect(field(page, 'login-identifier')).toBeFocused({ timeout: 500 })
  }).toPass()
  await page.keyboard.type(email)
  await byKey(page, 'login-forgot').click()
  await expect(field(page, 'recovery-identifier')).toHaveValue(email)
  await byKey(page, 'recovery-request').click()
  await expect(field(page, 'recovery-code')).toBeFocused()
  await page.keyboard.type(await world.code(email))
  await field(page, 'recovery-password').fill(password)
  await field(page, 'recovery-confirmation').fill(password)
  await byKey(page, 'recovery-submit').click()
  await expect(field(page, 'login-password')).toBeFocused()
  await page.keyboard.type(password)
  await page.keyboard.press('Enter')
  await expect(signInPage(page)).toHaveCount(0)
})

test('a guest who wants what takes an account is led to it through signing in', async ({ page }) => {
  await openProfileTab(page)
  await page.getByRole('button', { name: 'Notifications' }).click()
  await agree(page)
  await signIn(page, 'reader', 'paper-and-ink')
  await expect(page.locator('[data-page-layer="/home/notification-center"]')).toBeVisible()
  // This reader has not been told of recommendations yet.
  await agree(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  await expect(byKey(page, 'open-settings')).toBeVisible()
})

test('a reader whose session has ended goes on as a guest', async ({ page, world }) => {
  await openProfileTab(page)
  await invitation(page).click()
  await signIn(page, 'reader', 'paper-and-ink')
  // This page may still be asking, and would hear it in place of the next one.
  await page.goto('about:blank')
  for (const path of ['me', 'refresh']) await world.next(`/api/v1/auth/${path}`, { status: 401 })
  await page.goto('/')
  await expect(page.getByText('登录已过期')).toBeVisible()
  await page.locator('nav button').last().click()
  await expect(invitation(page)).toBeVisible()
})

test('a reader whose clock is ahead signs in, and stays so', async ({ page }) => {
  await page.clock.setFixedTime(Date.now() + 20 * 60_000)
  await startSignedIn(page)
  await page.reload()
  await openProfileTab(page)
  await expect(byKey(page, 'open-settings')).toBeVisible()
})

test('a reader signs in with an account of Google, but not by an old token', async ({
  page,
  context,
  request,
  world,
}) => {
  const provider = '/local-server/control/identity-provider'
  await request.put(provider, { headers: world.headers, data: { google: true } })
  let nonce: string | null = 'of an earlier sign-in'
  await context.route('https://accounts.google.com/**', async (route) => {
    const asked = new URL(route.request().url()).searchParams
    const vouched = { provider: 'google', email: 'reader@varnel.example', nonce: nonce ?? asked.get('nonce') }
    const answer = await request.post(`${provider}/tokens`, { headers: world.headers, data: vouched })
    const { id_token } = await answer.json()
    const fragment = new URLSearchParams({ id_token, state: asked.get('state')! })
    await route.fulfill({ status: 302, headers: { location: `${asked.get('redirect_uri')}#${fragment}` } })
  })
  await openProfileTab(page)
  await invitation(page).click()
  await byKey(page, 'login-google').click()
  await expect(byKey(page, 'login-error')).toContainText('Google')
  nonce = null
  await byKey(page, 'login-google').click()
  await expect(signInPage(page)).toHaveCount(0)
  await expect(byKey(page, 'open-settings')).toBeVisible()
})

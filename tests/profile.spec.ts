import type { Page } from '@playwright/test'
import { startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const row = (page: Page, key: string) => byKey(page, key).getByRole('button')

test('coins are paid for in a tab of its own, which can be opened again, and arrive once', async ({
  page,
  context,
}) => {
  // Three starts of the app, and two checkouts.
  test.slow()
  await startSignedIn(page)
  await page.goto('/profile/spending/recharge')
  await row(page, 'coin-region').click()
  await byKey(page, 'region-search').locator('input').fill('JP')
  await page.getByRole('dialog').getByRole('button', { name: /JP/ }).click()
  await expect(page.getByText('800')).toBeVisible()

  const [left] = await Promise.all([context.waitForEvent('page'), byKey(page, 'coin-offer-coins_300').click()])
  await expect(left.locator('[value=paid]')).toBeVisible()
  expect(await left.evaluate(() => window.opener)).toBeNull()
  await left.close()
  await page.goto('/profile/spending/recharge')
  await expect(byKey(page, 'coin-offer-coins_60')).toBeDisabled()
  const [checkout] = await Promise.all([context.waitForEvent('page'), byKey(page, 'coin-open-checkout').click()])
  await checkout.locator('[value=paid]').click()
  // A tab that is closed while it sends a form can leave the whole browser without an answer.
  await expect(checkout.getByText('可以回去了')).toBeVisible()
  await checkout.close()
  await expect(page.getByText('1100')).toBeVisible()
  await expect(byKey(page, 'coin-open-order')).toHaveCount(0)
})

/** Every place where a browser keeps something, as one text. Of what was removed, its name stays for a while. */
const everythingKept = (page: Page) =>
  page.evaluate(async () => {
    const asked = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error)
      })
    const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }]
    for (const { name } of await indexedDB.databases()) {
      const database = await asked(indexedDB.open(name!))
      for (const table of database.objectStoreNames) {
        const store = database.transaction(table).objectStore(table)
        const [keys, values] = await Promise.all([asked(store.getAllKeys()), asked(store.getAll())])
        kept.push(...keys.map((key, place) => [key, values[place]]).filter(([, value]) => value?.text !== null))
      }
      database.close()
    }
    return JSON.stringify(kept)
  })

test('an account is deleted for good, and nothing of it stays on the device', async ({ page }) => {
  const userId = '547075f1-03aa-52f2-8773-8cbd7b2e1c70'
  await startSignedIn(page)
  await page.goto('/profile/settings/account-security')
  await expect(byKey(page, 'account-security-user-id')).toContainText(userId)
  expect(await everythingKept(page)).toContain(userId)
  await row(page, 'account-security-delete').click()
  await byKey(page, 'delete-password').locator('input').fill('paper-and-ink')
  await byKey(page, 'delete-confirmation').locator('input').fill('delete_account')
  await byKey(page, 'delete-submit').press('Enter')
  await expect(page.locator('[data-page-layer="/profile/settings/account-security"]')).toHaveCount(0)
  await expect.poll(() => everythingKept(page)).not.toContain(userId)
})

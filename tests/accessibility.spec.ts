import type { Page } from '@playwright/test'
import axe, { type AxeResults, type RunOptions } from 'axe-core'
import { chapterIdOf, idOf } from '../server/library/ids'
import { enterPassword, openProfileTab, openTab, showBars, startSignedIn } from './reader'
import { wcagRules } from './wcag-rules'
import { byKey, expect, test } from './world'

const row = (page: Page, key: string) => byKey(page, key).getByRole('button')

/** Looks at the screen that is open in both themes, of which only the colours differ. */
async function expectReadable(page: Page, name: string) {
  await expectNoFaults(page, name, wcagRules)
  await page.emulateMedia({ colorScheme: 'dark' })
  await expectNoFaults(page, `${name}, dark`, { runOnly: ['color-contrast'] })
  await page.emulateMedia({ colorScheme: 'light' })
}

/** Begins once everything has come and stands still. */
async function expectNoFaults(page: Page, name: string, rules: RunOptions) {
  const { violations } = await page.evaluate(async (rules): Promise<AxeResults> => {
    const isSeen = ({ effect }: Animation) =>
      effect instanceof KeyframeEffect &&
      effect.getComputedTiming().iterations !== Infinity &&
      effect.target?.checkVisibility({ visibilityProperty: true, contentVisibilityAuto: true })
    const isLoading = () => document.querySelector('[data-key=ghost]:not([inert] *)') !== null
    // What inherits a colour that changes begins to change once more at its end.
    while (isLoading() || document.getAnimations().some((it) => it.playState === 'running' && isSeen(it)))
      await new Promise(requestAnimationFrame)
    return axe.run(rules)
  }, rules)
  const faults = violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, any, all, none }) => `${id}: ${html} ${[...any, ...all, ...none][0]?.message}`),
  )
  expect.soft(faults, name).toEqual([])
}

test('every screen can be read and used by everybody', async ({ page }) => {
  await page.goto('/')
  await page.evaluate(axe.source)
  const tabs = page.getByRole('navigation').getByRole('button')
  await expect(tabs).toHaveCount(5)
  for (let tab = 0; tab < 5; tab++) {
    await tabs.nth(tab).press('Enter')
    await expectReadable(page, `tab ${tab}, as a guest`)
  }
  await byKey(page, 'sign-in:profileTab').click()
  await expect(byKey(page, 'login-primary')).toBeVisible()
  await expectReadable(page, 'invitation to sign in')
  await enterPassword(page, 'reader', 'paper-and-ink')
  const notice = page.getByRole('dialog').getByRole('button', { name: '知道了' })
  await expect(notice).toBeVisible()
  await expectReadable(page, 'sheet')
  await notice.click()
  await openProfileTab(page)
  await row(page, 'open-settings').click()
  await expect(byKey(page, 'settings-language')).toBeVisible()
  await expectReadable(page, 'settings')
  await row(page, 'settings-language').click()
  await expect(byKey(page, 'language-ui')).toBeVisible()
  await expectReadable(page, 'language')
  await row(page, 'language-ui').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await expectReadable(page, 'choice of a language')
  await page.goBack()
  await page.goBack()
  await row(page, 'settings-blocked-users').click()
  await expect(byKey(page, 'safety-blocked').getByRole('button').first()).toBeVisible()
  await expectReadable(page, 'blocked readers')
})

test('so can what is told of a work, and what readers do there', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/book-detail?workId=${idOf('work', 'bad-at-the-trumpet')}`)
  await page.evaluate(axe.source)
  await expect(byKey(page, 'book-detail-similar')).toBeVisible()
  await expectReadable(page, 'work')
  for (const request of ['claim-work', 'ask-takedown']) {
    await byKey(page, request).click()
    await expectReadable(page, request)
    await page.goBack()
  }
  await byKey(page, 'book-detail-write-review').click()
  await expect(page.locator('article')).not.toHaveCount(0)
  await expectReadable(page, 'reviews')
  await byKey(page, 'write-review').click()
  await expectReadable(page, 'rating')
})

test('so can all that the home tab shows', async ({ page }) => {
  await page.goto('/')
  await page.evaluate(axe.source)
  await expect(byKey(page, 'home-menu-share')).toBeVisible()
  await expectReadable(page, 'opening')
  for (const kind of ['home-booklist', 'home-essay']) {
    const card = page.locator(`[data-turns="down"] > div > div:not([inert]) [data-key^="${kind}"]`).first()
    await expect(async () => {
      await page.keyboard.press('ArrowDown')
      await expect(card).toBeVisible({ timeout: 1000 })
    }).toPass()
    await expectReadable(page, kind)
  }
  await page.getByRole('tab').nth(1).click()
  await expect(page.getByRole('article')).not.toHaveCount(0)
  await expectReadable(page, 'glance')
})

test('so can the shelf', async ({ page }) => {
  await startSignedIn(page)
  await page.evaluate(axe.source)
  await openTab(page, '书架')
  await expect(byKey(page, 'shelf-reminders').first()).toBeVisible()
  await expectReadable(page, 'books')
  await byKey(page, 'shelf-manage-toggle').click()
  await page.locator('[data-key^="shelf-book-"]').first().click()
  await expectReadable(page, 'books to take off')
  await page.getByRole('tab', { name: '书单' }).first().click()
  await expect(page.locator('[data-key^="shelf-booklist-"]')).not.toHaveCount(0)
  await expectReadable(page, 'booklists')
  await page.getByRole('tab', { name: '动态' }).click()
  await expect(page.locator('[data-key^="shelf-feed-"]')).not.toHaveCount(0)
  await expectReadable(page, 'feed')
})

test('so can what the reader is told, and what others write to them', async ({ page }) => {
  await startSignedIn(page)
  await page.goto('/home/notification-center')
  await page.evaluate(axe.source)
  await expect(byKey(page, 'dm-requests')).toBeVisible()
  await expect(page.locator('[data-page-layer="/"]')).toBeHidden()
  await expectReadable(page, 'notifications')
  await page.locator('[data-key^="dm-"]').filter({ hasText: '米小满' }).click()
  await expect(byKey(page, 'direct-message-list').getByRole('button', { name: '图片' })).toBeVisible()
  await expectReadable(page, 'conversation')
  await byKey(page, 'direct-message-more-actions').click()
  await expectReadable(page, 'what can be sent')
  await byKey(page, 'direct-message-chat-more').click()
  await page.getByRole('dialog').getByRole('button', { name: '举报对话' }).click()
  await expect(page.getByRole('checkbox')).not.toHaveCount(0)
  await expectReadable(page, 'report')
})

test('so can books that readers bring', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/shelf/personal-library/book?bookId=${idOf('own-book', 'ferry-log')}`)
  await page.evaluate(axe.source)
  await expect(byKey(page, 'personal-library-rate-button')).toBeVisible()
  await expectReadable(page, 'own book')
  await byKey(page, 'personal-library-share').click()
  await expect(byKey(page, 'personal-library-share-generate')).toBeVisible()
  await expectReadable(page, 'sharing')
})

test('so can the places where authors write', async ({ page }) => {
  await startSignedIn(page)
  await page.evaluate(axe.source)
  await openTab(page, '创作')
  const works = page.locator('[data-key^="create-center-work-"]')
  await works.filter({ hasText: '纸船客栈' }).click()
  await expect(byKey(page, 'creator-work-book-pick')).toBeVisible()
  await expectReadable(page, 'work')
  await byKey(page, 'creator-work-chapter-revisions').first().click()
  await page.locator('[data-key="revision-published"]').click()
  await expect(byKey(page, 'revision-title-input')).toBeVisible()
  await expect(byKey(page, 'creator-work-revisions')).toHaveAttribute('aria-busy', 'false')
  await expectReadable(page, 'revision')
  await byKey(page, 'creator-work-add-chapter').click()
  await expectReadable(page, 'chapter')
  await page.goBack()
  await page.goBack()
  await byKey(page, 'create-center-essay').click()
  await expect(byKey(page, 'essay-compose-body')).toBeVisible()
  await expectReadable(page, 'new essay')
})

test('so can a book on its own paper, whatever the theme of the app', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/reader?workId=${idOf('work', 'leeks')}&chapterId=${chapterIdOf('leeks', 1)}`)
  await page.evaluate(axe.source)
  await expect(page.locator('[data-key^="reader-paragraph"]:visible')).not.toHaveCount(0)
  await showBars(page)
  for (const panel of ['设置', '外观']) {
    const button = byKey(page, 'reader-chrome-bottom-bar').getByRole('button', { name: panel })
    await button.click()
    await expect(button).toHaveAttribute('aria-pressed', 'true')
    await expectReadable(page, panel)
  }
})

test('so can the sheet that gives coins', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/book-detail?workId=${idOf('work', 'night-post')}`)
  await page.evaluate(axe.source)
  await byKey(page, 'book-detail-tip').click()
  await expect(byKey(page, 'coin-tip-send')).toBeVisible()
  await expectReadable(page, 'tip')
})

test('a booklist and its discussion can be read and used by everybody', async ({ page }) => {
  await page.goto(`/booklist-detail?collectionId=${idOf('booklist', 'rain-on-the-roof')}`)
  await page.evaluate(axe.source)
  await expect(page.getByRole('tab')).toHaveCount(2)
  await expectReadable(page, 'booklist')
  await page.getByRole('tab').last().click()
  await expect(page.getByRole('article')).not.toHaveCount(0)
  await expectReadable(page, 'discussion')
  await page
    .locator('[data-key^="booklist-detail-post-"]')
    .first()
    .click({ position: { x: 4, y: 4 } })
  await expect(byKey(page, 'booklist-post-body')).toBeVisible()
  await expectReadable(page, 'post')
})

test('an essay, what is said of it, and who wrote it can be read and used by everybody', async ({ page }) => {
  await page.goto(`/essay-detail?essayId=${idOf('essay', 'seasick-on-land.yaml')}`)
  await page.evaluate(axe.source)
  await expect(byKey(page, 'essay-image').locator('img').first()).toBeVisible()
  await expectReadable(page, 'essay')
  await byKey(page, 'essay-action-comment').click()
  await expect(page.getByRole('dialog').getByRole('article')).not.toHaveCount(0)
  await expectReadable(page, 'comments on an essay')
  await page.goBack()
  await byKey(page, 'essay-author').click()
  await expect(byKey(page, 'user-home-follow')).toBeVisible()
  await page.getByRole('tab').last().click()
  await expectReadable(page, 'home of an author')
})

test('no page moves sideways in double letters on a narrow phone', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 640 })
  await page.addInitScript(() =>
    addEventListener('DOMContentLoaded', () => {
      document.documentElement.style.fontSize = '200%'
    }),
  )
  await startSignedIn(page)
  const work = `workId=${idOf('work', 'night-post')}`
  for (const [address, shown] of [
    [`/book-detail?${work}`, 'book-detail-similar'],
    ['/home/notification-center', 'dm-requests'],
    ['/profile/settings/privacy', 'personalization-switch'],
    ['/profile/reading-week', 'reading-week-calendar'],
    ['/create-center/publish-flow', 'publish-flow-next'],
  ] as const) {
    await page.goto(address)
    await expect(byKey(page, shown)).toBeAttached()
    const wide = await page.evaluate(() =>
      [...document.querySelectorAll('*')]
        .filter((it) => it.clientHeight > 250 && /auto|scroll/.test(getComputedStyle(it).overflowY))
        .filter((it) => it.scrollWidth > it.clientWidth + 1 && it.checkVisibility({ visibilityProperty: true }))
        .map((it) => it.className),
    )
    expect.soft(wide, address).toEqual([])
  }
})

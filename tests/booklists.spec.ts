import type { Page } from '@playwright/test'
import { idOf } from '../server/library/ids'
import { startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const listId = (name: string) => idOf('booklist', name)
const inFront = (page: Page) => page.locator('[data-page-layer]:not([inert])')

test('a booklist of 300 works is there to its end, and its tabs stand still above them', async ({ page }) => {
  await page.goto(`/booklist-detail?collectionId=${listId('whole-pocket-library')}`)
  await expect(page.getByText('300', { exact: true })).toBeVisible()
  const tops = await page
    .locator('main')
    .last()
    .evaluate(async (scroller) => {
      const tabs = scroller.querySelector('[role=tablist]')!
      const seen = new Set<number>()
      for (let place = 600; place < scroller.scrollHeight; place += 900) {
        scroller.scrollTop = place
        await new Promise(requestAnimationFrame)
        seen.add(Math.round(tabs.getBoundingClientRect().top))
      }
      return [...seen]
    })
  expect(tops).toHaveLength(1)
  await expect(inFront(page).getByText('300', { exact: true }).last()).toBeInViewport()
})

test('a thread opened from outside can be read by anybody, and answered by who signs in', async ({ page }) => {
  const place = `collectionId=${listId('one-sentence-each')}&discussionId=${idOf('post', 'one-sentence-each/0')}`
  await page.goto(`/discussion-detail?${place}`)
  await expect(byKey(page, 'booklist-post-body')).toBeVisible()
  await expect(inFront(page).getByRole('article')).not.toHaveCount(1)
  await byKey(page, 'booklist-post-like').click()
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a reader starts a thread, changes it and takes it back', async ({ page }) => {
  await startSignedIn(page)
  await page.goto(`/booklist-detail?collectionId=${listId('rain-on-the-roof')}&openDiscussion=true`)
  await byKey(page, 'booklist-discussion-compose').click()
  await byKey(page, 'booklist-compose-title').getByRole('textbox').fill('窗外')
  await byKey(page, 'booklist-compose-body').getByRole('textbox').fill('雨停了')
  await byKey(page, 'booklist-compose-send').click()
  await page.getByRole('button', { name: '窗外' }).click()
  await byKey(page, 'booklist-post-more').click()
  await page.getByRole('button', { name: '编辑' }).click()
  await byKey(page, 'comment-edit-input').getByRole('textbox').fill('窗外\n又下了')
  await byKey(page, 'comment-edit-save').click()
  await expect(byKey(page, 'booklist-post-body')).toHaveText('又下了')
  await byKey(page, 'booklist-post-more').click()
  await page.getByRole('button', { name: '删除' }).click()
  await page.getByRole('dialog', { name: '删除这条评论？' }).getByRole('button', { name: '删除' }).click()
  await expect(byKey(page, 'booklist-discussion-compose')).toBeVisible()
  await expect(page.getByRole('button', { name: '窗外' })).toHaveCount(0)
})

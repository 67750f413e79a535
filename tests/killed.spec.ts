import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from '@playwright/test'
import { testBrowser } from '../scripts/chromium.mjs'
import { chapterIdOf, idOf } from '../server/library/ids'
import { startSignedIn } from './reader'
import { byKey, expect, test } from './world'

const paragraphs = '[data-page-layer="/reader"] [data-turns] > div > div:not([inert]) [data-key^="reader-paragraph"]'
const wordsInView = async (page: Page) => (await page.locator(paragraphs).allTextContents()).join('\n')
const bubble = (page: Page) => page.locator('[data-page-layer="/reader"] [data-key^="reader-comment-bubble"]').first()
const comment = (page: Page) => byKey(page, 'comment-input').locator('textarea')
const book = `/reader?workId=${idOf('work', 'lamp-river')}`
const beginning = `${book}&chapterId=${chapterIdOf('lamp-river', 1)}`

test('after the browser was killed a book stands where it was, with half a comment', async ({ baseURL, world }) => {
  // It starts two browsers of its own.
  test.slow()
  const folder = mkdtempSync(join(tmpdir(), 'varnel-reader-'))
  const start = async () => {
    const device = await chromium.launchPersistentContext(folder, { ...testBrowser, baseURL, hasTouch: true })
    await world.join(device)
    return { device, page: device.pages()[0]! }
  }
  try {
    const { device, page } = await start()
    await startSignedIn(page)
    await page.goto(beginning)
    await bubble(page).click()
    await comment(page).fill('A lamp')
    // Only the device knows the place.
    await world.next('/api/v1/reader/progress', { times: 'always', drop: 'request' })
    await page.goto(beginning)
    await expect(page.locator(paragraphs)).not.toHaveCount(0)
    const first = await wordsInView(page)
    await page.keyboard.press('ArrowRight')
    await expect.poll(() => wordsInView(page)).not.toBe(first)
    await page.waitForTimeout(1000)
    const words = await wordsInView(page)
    expect(words).not.toBe(first)
    // What stands there is yet to be written, and a browser may lose it with its life.
    const underWay = () => Object.keys(localStorage).filter((key) => key.includes('/'))
    await expect.poll(() => page.evaluate(underWay)).toEqual([])
    const closed = device.waitForEvent('close')
    const browser = await device.browser()!.newBrowserCDPSession()
    browser.send('Browser.crash').catch(() => {})
    await closed

    const next = await start()
    await next.page.goto(book)
    await expect.poll(() => wordsInView(next.page)).toBe(words)
    await next.page.goto(beginning)
    await bubble(next.page).click()
    await expect(comment(next.page)).toHaveValue('A lamp')
    await next.device.close()
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
})

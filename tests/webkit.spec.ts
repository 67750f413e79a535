import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from '@playwright/test'
import { findWebKit } from '../scripts/chromium.mjs'
import { until, WebKitWindow } from '../scripts/webkit'
import { chapterIdOf, idOf } from '../server/library/ids'

test.describe.configure({ mode: 'serial', timeout: 360_000 })
test.skip(!findWebKit(), 'needs webkit2gtk-driver and xvfb')

let page: WebKitWindow
test.beforeAll(async () => {
  page = await WebKitWindow.open(process.env.JOURNEYS_URL!)
})
test.afterAll(() => page?.close())

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const control = (command: string, data: object) =>
  fetch(`${process.env.JOURNEYS_URL}/local-server/control/${command}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(data),
  })
const byKey = (key: string) => `[data-key="${key}"]`
const open = (work: string) => page.goto(`/reader?workId=${idOf('work', work)}&chapterId=${chapterIdOf(work, 1)}`)

const paragraphs = '[data-page-layer="/reader"] [data-turns] > div > div:not([inert]) [data-key^="reader-paragraph"]'
const wordsInView = () =>
  until('a page', () =>
    page.run((all) => [...document.querySelectorAll(all)].map(({ textContent }) => textContent).join('\n'), paragraphs),
  )
async function turn(by: 1 | -1): Promise<string> {
  const before = await wordsInView()
  await page.drag([by > 0 ? 380 : 80, 500], [by > 0 ? 80 : 380, 505])
  return until('the next page', async () => {
    const now = await wordsInView()
    return now !== before && now
  })
}

test('every start after the first shows something as soon, whatever was left', async () => {
  const times: number[] = []
  for (const path of ['/', `/book-detail?workId=${idOf('work', 'leeks')}`, '/', '/']) {
    await page.goto(path)
    const begin = Date.now()
    await until('the first words', () => page.run(() => document.querySelector('#app')!.textContent.length > 40))
    times.push(Date.now() - begin)
  }
  const [first, ...later] = times as [number, ...number[]]
  // A table that waits for a page that was left answers after ten seconds, each time. A busy machine isn't as steady.
  expect(Math.min(...later)).toBeLessThan(first + 8000)
})

test('the app starts by itself when the line that lost its first code is back', async () => {
  let hasLost = false
  const line = createServer(async ({ url = '' }, response) => {
    if (!hasLost && /\/start-.*\.js/.test(url)) {
      hasLost = true
      return response.destroy()
    }
    const answer = await fetch(process.env.JOURNEYS_URL + url)
    response.setHeader('content-type', answer.headers.get('content-type') ?? '')
    response.writeHead(answer.status).end(Buffer.from(await answer.arrayBuffer()))
  })
  await new Promise<void>((resolve) => line.listen(0, 'localhost', resolve))
  await page.goto(`http://localhost:${(line.address() as AddressInfo).port}`)
  await until('the tabs', () => page.run(() => document.querySelectorAll('nav button').length === 5))
  expect(hasLost).toBe(true)
  await page.goto('/')
  line.closeAllConnections()
  line.close()
})

test('a reader signs in', async () => {
  // On a busy machine the mouse may be so slow to let go that the tab is held, not tapped.
  await until('the tab', async () => {
    await page.tap('button', 'Me')
    return page.run((it) => document.querySelector(it) !== null, byKey('sign-in:profileTab'))
  })
  await page.tap(byKey('sign-in:profileTab'))
  await page.tap(byKey('login-primary'))
  await page.fill(`${byKey('login-identifier')} input`, 'reader@varnel.example')
  await page.fill(`${byKey('login-password')} input`, 'paper-and-ink\uE007')
  await until('the end of the sign-in', () => page.run(() => !document.querySelector('[data-page-layer="/login"]')))
})

test('pages go on over the end of a chapter, and back', async () => {
  await open('five-thousand-days')
  const seen = [await wordsInView()]
  for (let turned = 0; turned < 5; turned++) seen.push(await turn(1))
  for (const words of seen.slice(0, -1).reverse()) expect(await turn(-1)).toBe(words)
})

test('a long press selects words, which are highlighted', async () => {
  await open('leeks')
  const { x, y } = await page.boxOf(paragraphs.replace('paragraph"', 'paragraph-4"'))
  // The page may still be getting its letters.
  await until('the menu', async () => {
    await page.drag([x + 80, y + 14], [x + 200, y + 44], 600)
    return page.run((menu) => document.querySelector(menu) !== null, byKey('reader-selection-highlight'))
  })
  await page.tap(byKey('reader-selection-highlight'))
  await until('a highlight', () => page.run(() => document.querySelector('[style*="--hue"]') !== null))
})

test('the next start stands where the reader was, though they had turned a page just before', async () => {
  await open('harvest-leave')
  await wordsInView()
  // Only a book that was read for a while is opened again.
  await new Promise((resolve) => setTimeout(resolve, 3500))
  for (const leave of [page.reload, () => page.goto('/')]) {
    const words = await turn(1)
    await leave()
    await until('the same page', async () => (await wordsInView()) === words)
  }
})

test('what was typed is still there after a reload, and is sent', async () => {
  await open('lamp-river')
  const input = `${byKey('comment-input')} textarea`
  await page.tap('[data-key^="reader-comment-bubble"]')
  await page.fill(input, 'A lamp')
  await page.reload()
  await page.tap('[data-key^="reader-comment-bubble"]')
  await until('what was typed', () =>
    page.run((input) => document.querySelector<HTMLTextAreaElement>(input)?.value === 'A lamp', input),
  )
  await page.tap(byKey('comment-send'))
  await until('the comment', () =>
    page.run(() => document.querySelector('[role=dialog]')?.textContent.includes('A lamp')),
  )
})

test('a tip that is left without an answer is given once, and the next start tells of it', async () => {
  const path = '/api/v1/reader/credits/tips'
  await page.goto(`/book-detail?workId=${idOf('work', 'night-post')}`)
  await page.tap(byKey('book-detail-tip'))
  await page.tap(byKey('coin-tip-60'))
  await control('next', { path, drop: 'answer' })
  await page.tap(byKey('coin-tip-send'))
  await page.goto('/')
  // It is said for two seconds, which the driver may miss.
  const isTold = async () => {
    const look = () => document.querySelector('[role=status][data-visible=true]')?.textContent.includes('60')
    for (const end = Date.now() + 10_000; Date.now() < end && !look(); ) await new Promise((go) => setTimeout(go, 50))
    return look()
  }
  await until('the end of the tip', () => page.run(isTold))
  const log = await fetch(`${process.env.JOURNEYS_URL}/local-server/control/log`)
  const requests = (await log.json()) as readonly { path: string; body: { idempotency_key: string } }[]
  const tips = requests.filter((request) => request.path === path)
  expect(new Set(tips.map(({ body }) => body.idempotency_key)).size).toBe(1)
})

test('older messages come in above what the reader sees', async () => {
  await page.goto(`/direct-message?peerUserId=${idOf('person', 'mi-xiaoman')}`)
  const list = byKey('direct-message-list')
  const measure = () =>
    page.run((selector) => {
      const scroller = document.querySelector(selector)
      if (!scroller) return null
      const { top } = scroller.getBoundingClientRect()
      const lines = [...scroller.querySelectorAll('[data-index]')]
      const line = lines.find((it) => it.getBoundingClientRect().bottom > top + 50)
      const place = line?.getBoundingClientRect().top ?? 0
      const isAtEnd = scroller.scrollTop + scroller.clientHeight > scroller.scrollHeight - 2
      return { height: scroller.scrollHeight, seen: line?.textContent, place, isAtEnd }
    }, list)
  const { height } = await until('the newest message', async () => {
    const now = await measure()
    return now?.isAtEnd && now.height > 1000 && now
  })
  // They come late, so that there is something to see before.
  await control('next', { path: '/api/v1/reader/direct-messages', delayMs: 2000, times: 'always' })
  await page.run((selector) => document.querySelector(selector)!.scrollTo(0, 200), list)
  await pause(800)
  const { seen, place } = (await measure())!
  await until('older messages', async () => (await measure())!.height > height)
  // Less than a line: the room of the sign that they were loading.
  const stands = (list: string, seen: string, place: number) =>
    [...document.querySelectorAll(`${list} [data-index]`)].some(
      (line) => line.textContent === seen && Math.abs(line.getBoundingClientRect().top - place) < 24,
    )
  expect(await page.run(stands, list, seen!, place)).toBe(true)
  await control('recover', {})
})

// What a reader waits for in the app itself, on a processor four times as slow: opening a book, turning its pages, finding
// a chapter. Runs against the production build with the local server behind it.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const root = join(import.meta.dirname, '../..')
/** Runs in the page. */
function watchFrames() {
  const text = () => document.querySelector('[data-page-layer="/reader"]:not([inert]) [data-key^="reader-paragraph"]')
  window.reading = {
    /** Milliseconds from a tap on what the selector finds until `isThere` holds and has been painted. */
    until: (selector, isThere) =>
      new Promise((resolve) => {
        const start = performance.now()
        document.querySelector(selector).click()
        const look = () => {
          if (isThere()) setTimeout(() => resolve(performance.now() - start))
          else requestAnimationFrame(look)
        }
        requestAnimationFrame(look)
      }),
    text,
    rows: () => document.querySelector('[data-key="reader-directory-count"]'),
    /** The longest frame while `act` runs every so often, and how many frames showed a page without its text. */
    frames: (times, pause, act) =>
      new Promise((resolve) => {
        const seen = { longest: 0, blank: 0 }
        let last = performance.now()
        let isOver = false
        const isSeen = (element) => {
          const { left, right } = element.getBoundingClientRect()
          return right > 20 && left < innerWidth - 20
        }
        const look = (now) => {
          seen.longest = Math.max(seen.longest, now - last)
          last = now
          if ([...document.querySelectorAll('[data-key="reader-page-skeleton"]')].some(isSeen)) seen.blank++
          if (isOver) resolve(seen)
          else requestAnimationFrame(look)
        }
        requestAnimationFrame(look)
        const timer = setInterval(() => {
          if (times-- > 0) return act()
          clearInterval(timer)
          setTimeout(() => (isOver = true), 500)
        }, pause)
      }),
    press: (key) => document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })),
  }
}

export async function measureReading(browser, report, firstPage) {
  const { build, createServer, preview } = await import('vite')
  const outDir = mkdtempSync(join(tmpdir(), 'bench-app-'))
  await build({ root, mode: 'preview', logLevel: 'error', build: { outDir, emptyOutDir: true } })
  const names = await createServer({ root, logLevel: 'error', server: { middlewareMode: true }, appType: 'custom' })
  const { idOf } = await names.ssrLoadModule('/server/library/ids.ts')
  await names.close()
  const server = await preview({ root, logLevel: 'error', build: { outDir }, preview: { port: 0 } })
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, locale: 'zh-CN' })
  try {
    const page = await context.newPage()
    await page.addInitScript(watchFrames)
    const devtools = await context.newCDPSession(page)
    const address = (name, work) => `${server.resolvedUrls.local[0]}${name}?workId=${idOf('work', work)}`
    const tap = (selector, goal) =>
      page.evaluate(([selector, goal]) => window.reading.until(selector, window.reading[goal]), [selector, goal])
    const back = async () => {
      await page.keyboard.press('Escape')
      await page.waitForTimeout(600)
    }

    await page.goto(address('book-detail', 'five-thousand-days'))
    await page.waitForSelector('[data-key="book-detail-read"]')
    await page.waitForTimeout(1000)
    await tap('[data-key="book-detail-read"]', 'text')
    await page.waitForTimeout(1500)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const openings = []
    for (let round = 0; round < 5; round++) {
      await back()
      openings.push(await tap('[data-key="book-detail-read"]', 'text'))
      await page.waitForTimeout(600)
    }
    report(
      'app: from a tap to the text of a book on the device',
      Math.min(...openings),
      150 + 1.5 * 4 * firstPage,
      ' ms',
    )

    const turns = (key, pause) =>
      page.evaluate(([key, pause]) => window.reading.frames(10, pause, () => window.reading.press(key)), [key, pause])
    // Once slowly, so that the chapters are on the device.
    await turns('ArrowRight', 600)
    const best = { rest: Infinity, turning: Infinity, blank: Infinity }
    for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowLeft', 'ArrowRight']) {
      best.rest = Math.min(best.rest, (await turns('Shift', 200)).longest)
      const { longest, blank } = await turns(key, 200)
      best.turning = Math.min(best.turning, longest)
      best.blank = Math.min(best.blank, blank)
    }
    report('app: longest frame of ten turns in two seconds, above rest', best.turning - best.rest, 16, ' ms')
    report('app: frames without a text meanwhile', best.blank, 0, '')

    await page.mouse.click(195, 420)
    await page.waitForTimeout(500)
    const directory = async () => {
      const times = []
      for (let round = 0; round < 5; round++) {
        times.push(await tap('[data-key="reader-chrome-directory"]', 'rows'))
        await page.waitForTimeout(400)
        await back()
      }
      return Math.min(...times)
    }
    const long = await directory()
    await page.goto(address('reader', 'leeks'))
    await page.waitForSelector('[data-key^="reader-paragraph"]')
    await page.waitForTimeout(1000)
    await page.mouse.click(195, 420)
    await page.waitForTimeout(500)
    report('app: contents of 5,000 chapters, to those of 6', long / (await directory()), 1.5, ' x')

    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await page.goto(address('reader', 'five-thousand-days'))
    await page.waitForSelector('[data-key^="reader-paragraph"]')
    const memoryAfter = async (chapters) => {
      for (let turn = 0; turn < chapters; turn++) {
        await page.evaluate(() => window.reading.press('ArrowRight'))
        await page.waitForTimeout(350)
      }
      await devtools.send('HeapProfiler.collectGarbage')
      const { usedSize } = await devtools.send('Runtime.getHeapUsage')
      return usedSize
    }
    const third = await memoryAfter(3)
    report('app: memory after twenty chapters, to that after three', (await memoryAfter(17)) / third, 1.3, ' x')
  } finally {
    await context.close()
    await server.close()
    rmSync(outDir, { recursive: true })
  }
}

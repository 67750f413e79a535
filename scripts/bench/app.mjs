// The app as the measures use it: the production build with the local server behind it, in a window as large as a phone.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const root = join(import.meta.dirname, '../..')
const counted = ['ScriptDuration', 'RecalcStyleDuration', 'LayoutDuration']

/** Phones take so many times as long. */
export const phone = 4

/** Builds and serves the app, gives it to each of the measures in turn, and cleans up. */
export async function measureApp(browser, measures) {
  const { build, createServer, preview } = await import('vite')
  const outDir = mkdtempSync(join(tmpdir(), 'bench-app-'))
  await build({ root, mode: 'preview', logLevel: 'error', build: { outDir, emptyOutDir: true } })
  const names = await createServer({ root, logLevel: 'error', server: { middlewareMode: true }, appType: 'custom' })
  const { idOf } = await names.ssrLoadModule('/server/library/ids.ts')
  await names.close()
  const server = await preview({ root, logLevel: 'error', build: { outDir }, preview: { port: 0 } })
  try {
    for (const measure of measures) {
      const context = await browser.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        locale: 'zh-CN',
      })
      await measure(await openApp(context, { address: server.resolvedUrls.local[0], idOf }))
      await context.close()
    }
  } finally {
    await server.close()
    rmSync(outDir, { recursive: true })
  }
}

async function openApp(context, site) {
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.reduce((sum, { name, value }) => (counted.includes(name) ? sum + value * 1000 : sum), 0)
  }
  const rest = (time) => page.waitForTimeout(time)
  return {
    ...site,
    page,
    rest,
    /** Whatever disturbs a round makes it longer, never shorter: the best one tells what the work itself takes. */
    async best(rounds, act, undo) {
      let least = Infinity
      for (let round = 0; round < rounds; round++) {
        const start = await busy()
        await act()
        least = Math.min(least, (await busy()) - start)
        await undo()
      }
      return least
    },
    async press(key, times, pause) {
      for (let turn = 0; turn < times; turn++) {
        await page.keyboard.press(key)
        await rest(pause)
      }
    },
    /** Has the processor take its time as a phone does, or no longer. */
    slowDown: (isSlow) => devtools.send('Emulation.setCPUThrottlingRate', { rate: isSlow ? phone : 1 }),
    async memory() {
      await devtools.send('HeapProfiler.collectGarbage')
      return (await devtools.send('Runtime.getHeapUsage')).usedSize
    },
  }
}

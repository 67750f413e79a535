// `npm run bench`: what the reader's pages cost, as ratios to what the browser alone needs for the same text. Only the
// processor's time for script, style and layout counts, so that other work on the machine matters little.
// `npm run bench -- explore` measures only the frames of that part of the app.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium } from './chromium.mjs'
import './install.mjs'
import { measureApp } from './bench/app.mjs'
import { measureFrames } from './bench/frames.mjs'
import { measureHome } from './bench/home.mjs'
import { measureReading } from './bench/reading.mjs'
import { measureStart } from './bench/start.mjs'

const { build, preview } = await import('vite')
const { chromium } = await import('playwright')

const rounds = 15
const counted = ['DevToolsCommandDuration', 'RecalcStyleDuration', 'LayoutDuration']
const median = (values) => values.toSorted((a, b) => a - b)[values.length >> 1]

const outDir = mkdtempSync(join(tmpdir(), 'bench-'))
const common = { root: join(import.meta.dirname, 'bench'), configFile: false, logLevel: 'error' }
let server
let browser
let isSlow = false

function report(name, value, limit, unit) {
  if (value > limit) isSlow = true
  console.log(
    `${value > limit ? 'SLOW' : 'ok  '} ${name.padEnd(60)} ${value.toFixed(2)}${unit} (at most ${limit}${unit})`,
  )
}

async function measure(page, devtools, sample) {
  const time = async (part) => {
    const now = async () => {
      const { metrics } = await devtools.send('Performance.getMetrics')
      return metrics.reduce((sum, { name, value }) => (counted.includes(name) ? sum + value * 1000 : sum), 0)
    }
    const start = await now()
    const answer = await page.evaluate((name) => window.bench[name](), part)
    return { milliseconds: (await now()) - start, answer }
  }
  await page.evaluate((name) => window.bench.prepare(name), sample)
  // Whatever disturbs a round makes it longer, never shorter: the best ones tell what the work itself takes.
  const best = { browserAlone: Infinity, allPages: Infinity, firstPage: Infinity }
  for (let round = 0; round < rounds; round++) {
    for (const part of Object.keys(best)) best[part] = Math.min(best[part], (await time(part)).milliseconds)
  }
  const longestSteps = []
  for (let round = 0; round < 3; round++) {
    await time('openForSteps')
    const steps = []
    for (let isComplete = false; !isComplete; ) {
      const step = await time('nextStep')
      steps.push(step.milliseconds)
      isComplete = step.answer
    }
    longestSteps.push(Math.max(...steps))
  }
  report(`${sample}: all pages`, best.allPages / best.browserAlone, sample.includes('notes') ? 2.5 : 1.5, ' x')
  if (sample.includes('100,000')) report(`${sample}: first page, of all`, best.firstPage / best.allPages, 0.1, ' x')
  report(`${sample}: longest step`, median(longestSteps), 16, ' ms')
  return best.firstPage
}

async function measureAll() {
  await build({ ...common, build: { outDir, target: 'es2022' } })
  server = await preview({ ...common, build: { outDir }, preview: { port: 0 } })
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  page.on('pageerror', (error) => console.error(error))
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  await page.goto(server.resolvedUrls.local[0])
  await page.waitForFunction('window.bench')
  const firstPages = []
  for (const sample of await page.evaluate('window.bench.samples'))
    firstPages.push(await measure(page, devtools, sample))
  await measureApp(browser, [
    (app) => measureStart(app, report),
    (app) => measureHome(app, report),
    (app) => measureReading(app, report, median(firstPages)),
    (app) => measureFrames(app, report),
  ])
}

try {
  browser = await chromium.launch({ executablePath: findChromium() })
  const [part] = process.argv.slice(2)
  if (part) await measureApp(browser, [(app) => measureFrames(app, report, part)])
  else await measureAll()
  process.exitCode = isSlow ? 1 : 0
} finally {
  await browser?.close()
  await server?.close()
  rmSync(outDir, { recursive: true })
}

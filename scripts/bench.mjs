// `npm run bench`: what the reader's pages cost, as ratios to what the browser alone needs for the same text. Processor
// time is counted, so that other work on the machine doesn't matter.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium } from './chromium.mjs'
import './install.mjs'

const { build, preview } = await import('vite')
const { chromium } = await import('playwright')

const rounds = 9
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
      return metrics.find(({ name }) => name === 'ThreadTime').value * 1000
    }
    const start = await now()
    const answer = await page.evaluate((name) => window.bench[name](), part)
    return { milliseconds: (await now()) - start, answer }
  }
  await page.evaluate((name) => window.bench.prepare(name), sample)
  const ratios = { all: [], first: [] }
  for (let round = 0; round < rounds; round++) {
    const { milliseconds: alone } = await time('browserAlone')
    const { milliseconds: all } = await time('allPages')
    const { milliseconds: first } = await time('firstPage')
    ratios.all.push(all / alone)
    ratios.first.push(first / all)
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
  report(`${sample}: all pages`, median(ratios.all), sample.includes('notes') ? 2.5 : 1.5, ' x')
  if (sample.includes('100,000')) report(`${sample}: first page, of all`, median(ratios.first), 0.1, ' x')
  report(`${sample}: longest step`, median(longestSteps), 16, ' ms')
}

try {
  await build({ ...common, build: { outDir, target: 'es2022' } })
  server = await preview({ ...common, build: { outDir }, preview: { port: 0 } })
  browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  page.on('pageerror', (error) => console.error(error))
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  await page.goto(server.resolvedUrls.local[0])
  await page.waitForFunction('window.bench')
  for (const sample of await page.evaluate('window.bench.samples')) await measure(page, devtools, sample)
  process.exitCode = isSlow ? 1 : 0
} finally {
  await browser?.close()
  await server?.close()
  rmSync(outDir, { recursive: true })
}

// `npm run bench`: how long the reader takes, as ratios to what the browser needs for the same text in the same run.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium } from './chromium.mjs'
import './install.mjs'

const { build, preview } = await import('vite')
const { chromium } = await import('playwright')

const outDir = mkdtempSync(join(tmpdir(), 'bench-'))
const common = { root: join(import.meta.dirname, 'bench'), configFile: false, logLevel: 'error' }
let server
let browser
try {
  await build({ ...common, build: { outDir, target: 'es2022' } })
  server = await preview({ ...common, build: { outDir }, preview: { port: 0 } })
  browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  page.on('pageerror', (error) => console.error(error))
  await page.goto(server.resolvedUrls.local[0])
  await page.waitForFunction('window.bench')
  const results = await page.evaluate('window.bench()')
  for (const { name, value, limit, unit } of results) {
    const verdict = value <= limit ? 'ok  ' : 'OVER'
    console.log(`${verdict} ${name.padEnd(58)} ${value.toFixed(2)}${unit} (at most ${limit}${unit})`)
  }
  process.exitCode = results.every(({ value, limit }) => value <= limit) ? 0 : 1
} finally {
  await browser?.close()
  await server?.close()
  rmSync(outDir, { recursive: true })
}

// `npm run draw [covers|people|pictures] [name ...]`: draws the pictures of the local world and of the app, in a browser.
// `npm run draw sheet` lays all covers on one sheet for each theme, to be looked at in .cache/.
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { parse } from 'yaml'
import { findChromium } from './chromium.mjs'
import './install.mjs'

const { createServer } = await import('vite')
const { chromium } = await import('playwright')

const root = join(import.meta.dirname, '..')
const [kind = 'all', ...names] = process.argv.slice(2)
const read = (path) => (existsSync(path) ? readFileSync(path, 'utf8') : undefined)

const worksFolder = join(root, 'server/library/works')
const works = readdirSync(worksFolder).flatMap((slug) => {
  const folder = join(worksFolder, slug)
  const work = parse(read(join(folder, 'work.yaml')) ?? 'cover: none')
  if (work.cover === 'none') return []
  return { ...work, slug, drawing: read(join(folder, 'cover.svg')), path: join(folder, 'cover.webp') }
})

const server = await createServer({
  root: join(import.meta.dirname, 'draw'),
  configFile: false,
  logLevel: 'error',
  server: { port: Number(process.env.PORT ?? 5240), hmr: false, fs: { allow: [root] } },
})
await server.listen()
const browser = await chromium.launch({ executablePath: findChromium() })
try {
  const page = await browser.newPage({ viewport: { width: 1600, height: 1600 } })
  page.on('pageerror', (error) => {
    throw error
  })
  const devtools = await page.context().newCDPSession(page)
  await page.goto(new URL('easel.html', server.resolvedUrls.local[0]).href)
  await page.waitForFunction('window.easel')

  const draw = async (what, subject, path) => {
    const { width, height } = await page.evaluate(([what, subject]) => window.easel[what](subject), [what, subject])
    const clip = { x: 0, y: 0, width, height, scale: 1 }
    const { data } = await devtools.send('Page.captureScreenshot', { format: 'webp', quality: 80, clip })
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, Buffer.from(data, 'base64'))
  }
  const isWanted = (of, name) => (kind === 'all' || kind === of) && (names.length === 0 || names.includes(name))

  for (const work of works) if (isWanted('covers', work.slug)) await draw('cover', work, work.path)

  if (kind === 'sheet')
    for (const [theme, ground] of [
      ['day', '#fbf7f0'],
      ['night', '#1a1714'],
    ]) {
      await page.evaluate(
        ([works, ground]) => window.easel.sheet(works, ground),
        [works.filter(({ slug }) => !names.length || names.includes(slug)), ground],
      )
      mkdirSync(join(root, '.cache'), { recursive: true })
      await page.locator('.sheet').screenshot({ path: join(root, `.cache/covers-${theme}.png`) })
    }
} finally {
  await browser.close()
  await server.close()
}

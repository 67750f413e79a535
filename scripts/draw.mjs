// `npm run draw [covers|people|pictures] [name ...]`: draws the covers and faces of the local world and the pictures of
// the app, in a browser. `npm run draw sheet` lays all covers on one sheet for each theme, to be looked at in .cache/.
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, extname, join } from 'node:path'
import { findChromium } from './chromium.mjs'
import './install.mjs'

/**
 * Static imports run before the body of a module, so install.mjs has run to its end before these
 * three packages are looked up. As static imports they would be resolved too early for that.
 */
const { createServer } = await import('vite')
const { chromium } = await import('playwright')
const { parse } = await import('yaml')

const root = join(import.meta.dirname, '..')
const library = join(root, 'server/library')
/**
 * The first word is taken as the kind, so names need a kind before them: `covers emma` draws one
 * cover and `all emma` whatever bears that name, but `emma` alone matches no kind and draws
 * nothing.
 */
const [kind = 'all', ...names] = process.argv.slice(2)
const isWanted = (of, name) => (kind === 'all' || kind === of) && (names.length === 0 || names.includes(name))
const read = (path) => (existsSync(path) ? readFileSync(path, 'utf8') : undefined)

/**
 * A folder without work.yaml is read as `cover: none` and drops out, since flatMap swallows the
 * empty list.
 */
const works = readdirSync(join(library, 'works')).flatMap((slug) => {
  const folder = join(library, 'works', slug)
  const work = parse(read(join(folder, 'work.yaml')) ?? 'cover: none')
  return work.cover === 'none' ? [] : { ...work, slug, drawing: read(join(folder, 'cover.svg')) }
})
const people = readdirSync(join(library, 'people'))
  .filter((file) => file.endsWith('.yaml'))
  .map((file) => ({ ...parse(read(join(library, 'people', file))), slug: file.slice(0, -'.yaml'.length) }))

const server = await createServer({
  root: join(import.meta.dirname, 'draw'),
  configFile: false,
  logLevel: 'error',
  // It would clear away what an app that runs beside it has prepared.
  optimizeDeps: { noDiscovery: true },
  server: { port: Number(process.env.PORT ?? 5240), hmr: false, fs: { allow: [root] } },
})
await server.listen()
const browser = await chromium.launch({ executablePath: findChromium() })
try {
  const page = await browser.newPage({ viewport: { width: 1600, height: 1000 } })
  const devtools = await page.context().newCDPSession(page)
  await page.goto(new URL('easel.html', server.resolvedUrls.local[0]).href)
  // The page's own script has to set window.easel first; a call before that would fail.
  await page.waitForFunction('window.easel')
  // evaluate hands over a single argument, so the method's name and its arguments travel as one
  // array. They are copied into the page, as is the result on its way back: plain data only, no
  // functions.
  const easel = (method, ...given) =>
    page.evaluate(([method, given]) => window.easel[method](...given), [method, given])

  // Photographs the top left corner of the page, as large as the easel said its drawing is. The
  // callers await the easel first, so the drawing stands there before the picture is taken.
  async function keep(path, { width, height }) {
    const format = { '.webp': 'webp', '.jpg': 'jpeg', '.png': 'png' }[extname(path)]
    const clip = { x: 0, y: 0, width, height, scale: 1 }
    const { data } = await devtools.send('Page.captureScreenshot', { format, quality: 80, clip })
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, Buffer.from(data, 'base64'))
  }

  // One after the other, because the drawings share a single page and the next would replace what
  // is still to be photographed.
  for (const work of works)
    if (isWanted('covers', work.slug))
      await keep(join(library, 'works', work.slug, 'cover.webp'), await easel('cover', work))
  for (const person of people)
    if (isWanted('people', person.slug))
      await keep(join(library, 'people', `${person.slug}.webp`), await easel('face', person))
  for (const { path, name } of await easel('pictures'))
    if (isWanted('pictures', name)) await keep(join(root, path), await easel('picture', path))
  for (const { path, name, text } of await easel('texts'))
    if (isWanted('pictures', name)) writeFileSync(join(root, path), text)

  // As a kind, "sheet" matches none of the loops above, so they save nothing; that is why the
  // names are sifted here without isWanted.
  if (kind === 'sheet') {
    mkdirSync(join(root, '.cache'), { recursive: true })
    const shown = works.filter(({ slug }) => names.length === 0 || names.includes(slug))
    for (const [theme, ground] of Object.entries({ day: '#fbf7f0', night: '#1a1714' })) {
      await easel('sheet', shown, ground)
      await page.locator('.sheet').screenshot({ path: join(root, `.cache/covers-${theme}.png`) })
    }
  }
} finally {
  // Also reached when a drawing fails; a browser or server left open could keep the process from
  // ending.
  await browser.close()
  await server.close()
}

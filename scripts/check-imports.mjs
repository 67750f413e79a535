// Holds the order of the folders: each imports only from those above it, and screen families never from each other.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize, sep } from 'node:path'

const order = ['platform', 'core', 'text', 'net', 'api', 'navigation', 'ui', 'common', 'reader', 'pages', 'app']
const readerOrder = ['look', 'engine', 'session', 'view']

const sources = readdirSync('src', { recursive: true })
  .map((file) => file.split(sep).join('/'))
  .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file))

const imports =
  /(?:import|export)\s+(type\s+)?(?:[^'"]*?\sfrom\s+)?['"](\.[^'"]+)['"]|import\(\s*['"](\.[^'"]+)['"]\s*\)/g

function fault(file, target, typeOnly) {
  const [from, fromInner] = file.split('/')
  const [to, toInner] = target.split('/')
  if (!order.includes(from)) return null
  if (!order.includes(to)) return `${to} is no folder of the house`
  if (order.indexOf(to) > order.indexOf(from)) return `${from} may not import from ${to}`
  if (from === 'ui' && to === 'api' && !typeOnly) return 'ui takes only types of api'
  if (from === 'pages' && to === 'pages' && fromInner !== toInner)
    return `pages/${fromInner} may not import from pages/${toInner}`
  if (from === 'reader' && to === 'reader' && readerOrder.indexOf(toInner) > readerOrder.indexOf(fromInner)) {
    return `reader/${fromInner} may not import from reader/${toInner}`
  }
  return null
}

const faults = sources.flatMap((file) =>
  [...readFileSync(join('src', file), 'utf8').matchAll(imports)].flatMap(([, type, plain, lazy]) => {
    const target = normalize(join(dirname(file), plain ?? lazy))
      .split(sep)
      .join('/')
    const why = fault(file, target, Boolean(type))
    return why ? [`src/${file}: ${why} (${plain ?? lazy})`] : []
  }),
)

/** Topics of `common` build on each other one way only. */
const topics = new Map()
for (const file of sources.filter((file) => file.startsWith('common/'))) {
  for (const [, , plain, lazy] of readFileSync(join('src', file), 'utf8').matchAll(imports)) {
    const [from, to] = [dirname(file), dirname(join(dirname(file), plain ?? lazy).split(sep).join('/'))]
    if (from === to || !to.startsWith('common/')) continue
    topics.set(`${from} ${to}`, file)
    const back = topics.get(`${to} ${from}`)
    if (back) faults.push(`src/${file} and src/${back}: ${from} and ${to} may not import each other`)
  }
}

for (const line of faults) console.error(line)
if (faults.length > 0) process.exit(1)

// Holds the order of the folders: each imports only from those above it, and screen families never from each other.
import { readdirSync, readFileSync } from 'node:fs'
import { sep } from 'node:path'
import { dirname, join } from 'node:path/posix'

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
    return `pages/${fromInner} may not import from pages/${toInner}; what both need has its place in common`
  if (from === 'reader' && to === 'reader' && readerOrder.indexOf(toInner) > readerOrder.indexOf(fromInner)) {
    return `reader/${fromInner} may not import from reader/${toInner}`
  }
  return null
}

const faults = sources.flatMap((file) =>
  [...readFileSync(join('src', file), 'utf8').matchAll(imports)].flatMap(([, type, plain, lazy]) => {
    const target = join(dirname(file), plain ?? lazy)
    const why = fault(file, target, Boolean(type))
    return why ? [`src/${file}: ${why} (${plain ?? lazy})`] : []
  }),
)

/** Topics of `common` build on each other one way only. */
const topics = new Set()
for (const file of sources.filter((file) => file.startsWith('common/'))) {
  const from = dirname(file)
  for (const [, , plain, lazy] of readFileSync(join('src', file), 'utf8').matchAll(imports)) {
    const to = dirname(join(from, plain ?? lazy))
    if (from !== to && topics.has(`${to} ${from}`)) faults.push(`src/${file}: ${from} and ${to} import each other`)
    topics.add(`${from} ${to}`)
  }
}

for (const line of faults) console.error(line)
if (faults.length > 0) process.exit(1)

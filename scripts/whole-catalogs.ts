import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

interface Texts {
  readonly [name: string]: string | Texts
}

const path = 'assets/i18n'
const read = (tag: string): Texts => JSON.parse(readFileSync(`public/${path}/${tag}.json`, 'utf8'))

/** The texts, and wherever one is missing that of the other language. */
export function filled(texts: Texts, from: Texts): Texts {
  const whole: Record<string, string | Texts> = { ...from, ...texts }
  for (const [name, other] of Object.entries(from)) {
    const own = texts[name]
    if (typeof own === 'object' && typeof other === 'object') whole[name] = filled(own, other)
  }
  return whole
}

const wholeCatalog = (tag: string) => JSON.stringify(filled(read(tag), read(tag.startsWith('zh') ? 'zh-Hans' : 'en')))

/**
 * Fills the holes of a catalogue with English, those of a Chinese one with Chinese, so that the app has every text as
 * soon as it has read one file.
 */
export function wholeCatalogs(): Plugin {
  return {
    name: 'whole-catalogs',
    configureServer(server) {
      server.middlewares.use(`/${path}`, (request, response, next) => {
        const tag = /^\/([\w-]+)\.json/.exec(request.url ?? '')?.[1]
        if (!tag || !readdirSync(`public/${path}`).includes(`${tag}.json`)) return next()
        response.setHeader('Content-Type', 'application/json')
        response.end(wholeCatalog(tag))
      })
    },
    generateBundle() {
      for (const file of readdirSync(`public/${path}`)) {
        this.emitFile({ type: 'asset', fileName: `${path}/${file}`, source: wholeCatalog(file.replace('.json', '')) })
      }
    },
  }
}

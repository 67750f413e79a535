import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

/** Fails the build when the script that must arrive before the first screen outgrows its limit. */
export function firstLoadLimit({ kilobytes }: { kilobytes: number }): Plugin {
  return {
    name: 'first-load-limit',
    apply: 'build',
    generateBundle(_options, bundle) {
      const firstLoad = new Set<string>()
      const visit = (file: string) => {
        const chunk = bundle[file]
        if (firstLoad.has(file) || chunk?.type !== 'chunk') return
        firstLoad.add(file)
        chunk.imports.forEach(visit)
      }
      for (const [file, chunk] of Object.entries(bundle)) if (chunk.type === 'chunk' && chunk.isEntry) visit(file)
      const bytes = [...firstLoad].reduce((sum, file) => {
        const chunk = bundle[file]
        return sum + (chunk?.type === 'chunk' ? gzipSync(chunk.code).length : 0)
      }, 0)
      const size = `${(bytes / 1000).toFixed(1)} KB`
      if (bytes > kilobytes * 1000)
        this.error(`The first load has ${size} of compressed script; the limit is ${kilobytes} KB.`)
      this.info(`first load: ${size} of compressed script`)
    },
  }
}

import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

interface FirstLoad {
  readonly kilobytes: number
  /** Modules that are fetched for the first screen although nothing imports them outright. */
  readonly firstScreen: readonly string[]
}

/** Fails the build when the script that must arrive before the first screen outgrows its limit. */
export function firstLoadLimit({ kilobytes, firstScreen }: FirstLoad): Plugin {
  return {
    name: 'first-load-limit',
    apply: 'build',
    generateBundle(_options, bundle) {
      const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
      const firstLoad = new Set<(typeof chunks)[number]>()
      const visit = (chunk: (typeof chunks)[number]) => {
        if (firstLoad.has(chunk)) return
        firstLoad.add(chunk)
        for (const other of chunks) if (chunk.imports.includes(other.fileName)) visit(other)
      }
      for (const chunk of chunks) if (chunk.isEntry) visit(chunk)
      for (const module of firstScreen) {
        const chunk = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(module)))
        if (!chunk) this.error(`The first screen is said to need ${module}, which is not in the build.`)
        visit(chunk)
      }
      const bytes = [...firstLoad].reduce((sum, { code }) => sum + gzipSync(code).length, 0)
      const size = `${(bytes / 1000).toFixed(1)} KB`
      if (bytes > kilobytes * 1000)
        this.error(`The first load has ${size} of compressed script; the limit is ${kilobytes} KB.`)
      this.info(`first load: ${size} of compressed script`)
    },
  }
}

import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Plugin, Rolldown } from 'vite'

/** Modules that are fetched although nothing imports them outright, by the name of the file that they go into. */
type Files = Readonly<Record<string, readonly string[]>>

interface FirstLoad {
  readonly kilobytes: number
  /** For the first screen. Each file holds what its modules need beyond the files before it. */
  readonly firstScreen: Files
  /** What follows at once, in the same way. */
  readonly afterFirstWords: Files
  /** What readers mostly open next. Each file holds what its modules need for themselves. */
  readonly nextScreens: Files
}

/** Keeps what must arrive before the first screen in few files, and fails the build when its script outgrows the limit. */
export function firstLoad({ kilobytes, firstScreen, afterFirstWords, nextScreens }: FirstLoad): Plugin {
  let root = ''
  let base = ''
  const screensOf = (files: Files) =>
    Object.entries(files).map(([name, modules]): Screen => [name, modules.map((it) => root + it)])
  const name = inFewFiles(() => ({
    inOrder: [['main', [join(root, 'index.html')]], ...screensOf(firstScreen), ...screensOf(afterFirstWords)],
    anyOrder: screensOf(nextScreens),
  }))
  return {
    name: 'first-load',
    apply: 'build',
    config: () => {
      const screens = { name, debugName: 'screens', includeDependenciesRecursively: false }
      return { build: { rolldownOptions: { output: { codeSplitting: { groups: [screens] } } } } }
    },
    configResolved(config) {
      root = config.root
      base = config.base
    },
    // The page's own script asks for these at once: named in the page, they come beside it and not after it.
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const start = Object.values(bundle).find(({ name }) => name === 'start')
        if (start?.type !== 'chunk') return []
        const link = (file: string, attrs: Record<string, string>) =>
          ({ tag: 'link', attrs: { crossorigin: true, href: base + file, ...attrs }, injectTo: 'head' }) as const
        const scripts = [start.fileName, ...start.imports].filter((file) => !html.includes(file))
        const styles = [...(start.viteMetadata?.importedCss ?? [])]
        return [
          ...scripts.map((file) => link(file, { rel: 'modulepreload' })),
          // As sheets of the page they would not be fetched again where they got lost on the way.
          ...styles.map((file) => link(file, { rel: 'preload', as: 'style' })),
        ]
      },
    },
    generateBundle: {
      // Vite still writes into the files what each page brings along.
      order: 'post',
      handler(_options, bundle) {
        const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
        const firstLoad = new Set<Rolldown.OutputChunk>()
        const visit = (chunk: Rolldown.OutputChunk) => {
          if (firstLoad.has(chunk)) return
          firstLoad.add(chunk)
          for (const other of chunks) if (chunk.imports.includes(other.fileName)) visit(other)
        }
        for (const module of Object.values(firstScreen).flat()) {
          const chunk = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(module)))
          if (!chunk) this.error(`The first screen is said to need ${module}, which is not in the build.`)
          visit(chunk)
        }
        const nameOf = (id: string) => id.replace(`${root}/`, '')
        const modules = new Map([...firstLoad].flatMap(({ modules }) => Object.entries(modules)))
        const lines = [...modules]
          .sort(([, one], [, other]) => other.renderedLength - one.renderedLength)
          .map(([id, { renderedLength }]) => {
            const importers = this.getModuleInfo(id)?.importers.filter((it) => modules.has(it)) ?? []
            return `${renderedLength} ${nameOf(id)} < ${importers.map(nameOf).join(', ')}\n`
          })
        mkdirSync(dirname(report), { recursive: true })
        writeFileSync(report, lines.join(''))
        const bytes = [...firstLoad].reduce((sum, { code }) => sum + gzipSync(code).length, 0)
        const size = `${(bytes / 1000).toFixed(1)} KB of compressed script`
        if (bytes > kilobytes * 1000)
          this.error(`The first load has ${size}; the limit is ${kilobytes} KB. What is in it stands in ${report}.`)
        this.info(`first load: ${size} in ${firstLoad.size} files (${report})`)
      },
    },
  }
}

/** Every module of the first load by its size before it is compressed, with those that import it. */
const report = 'node_modules/.cache/first-load.txt'

type Screen = readonly [name: string, modules: readonly string[]]
interface Screens {
  readonly inOrder: readonly Screen[]
  readonly anyOrder: readonly Screen[]
}

/**
 * Names one chunk for all that a screen imports and those before it don't, and one for what several of the later ones
 * share. Left alone, modules that other screens use too would come in some fifty files of a kilobyte each, and a slow
 * network takes its time for every one.
 */
function inFewFiles(screens: () => Screens): Rolldown.CodeSplittingNameFunction {
  type Found = readonly (readonly [name: string, modules: ReadonlySet<string>])[]
  let known: { readonly inOrder: Found; readonly anyOrder: Found } | null = null
  return (id, graph) => {
    const importsOf = (ids: readonly string[]) => {
      const all = new Set(ids)
      for (const it of all) for (const imported of graph.getModuleInfo(it)?.importedIds ?? []) all.add(imported)
      return all
    }
    const find = (some: readonly Screen[]): Found => some.map(([name, modules]) => [name, importsOf(modules)])
    known ??= { inOrder: find(screens().inOrder), anyOrder: find(screens().anyOrder) }
    if (graph.getModuleInfo(id)?.isEntry !== false) return null
    const needing = (some: Found) => some.flatMap(([name, modules]) => (modules.has(id) ? [name] : []))
    const [earliest] = needing(known.inOrder)
    const [first, ...others] = needing(known.anyOrder)
    return earliest ?? (others.length > 0 ? 'next-screens' : (first ?? null))
  }
}

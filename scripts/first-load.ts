import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Plugin, Rolldown } from 'vite'

interface FirstLoad {
  readonly kilobytes: number
  /** Modules that are fetched for the first screen although nothing imports them outright. */
  readonly firstScreen: readonly string[]
  /** Those that follow at once, by the name of the file that holds what each needs beyond the ones before it. */
  readonly afterFirstWords: Readonly<Record<string, readonly string[]>>
  /** Those that readers mostly open next, by the name of the file that holds what each needs for itself. */
  readonly nextScreens: Readonly<Record<string, readonly string[]>>
}

/** Keeps what must arrive before the first screen in few files, and fails the build when its script outgrows the limit. */
export function firstLoad({ kilobytes, firstScreen, afterFirstWords, nextScreens }: FirstLoad): Plugin {
  let root = ''
  const screensOf = (files: Readonly<Record<string, readonly string[]>>) =>
    Object.entries(files).map(([name, modules]): Screen => [name, modules.map((it) => root + it)])
  const name = inFewFiles(() => ({
    inOrder: [
      ['start', [join(root, 'index.html')]],
      ['first-screen', firstScreen.map((it) => root + it)],
      ...screensOf(afterFirstWords),
    ],
    anyOrder: screensOf(nextScreens),
  }))
  return {
    name: 'first-load',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: { output: { codeSplitting: { groups: [{ name, includeDependenciesRecursively: false }] } } },
      },
    }),
    configResolved(config) {
      root = config.root
    },
    transformIndexHtml: {
      order: 'post',
      // In the head the styles would hold back what the page shows before any of them is needed.
      handler(html) {
        const styles = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        return styles
          .reduce((page, link) => page.replace(link, ''), html)
          .replace('    <div id="app">', `${styles.join('')}$&`)
      },
    },
    generateBundle(_options, bundle) {
      const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
      const firstLoad = new Set<(typeof chunks)[number]>()
      const visit = (chunk: (typeof chunks)[number]) => {
        if (firstLoad.has(chunk)) return
        firstLoad.add(chunk)
        for (const other of chunks) if (chunk.imports.includes(other.fileName)) visit(other)
      }
      // The page, and not the worker that keeps the app once it has opened.
      for (const chunk of chunks) if (chunk.facadeModuleId === join(root, 'index.html')) visit(chunk)
      for (const module of firstScreen) {
        const chunk = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(module)))
        if (!chunk) this.error(`The first screen is said to need ${module}, which is not in the build.`)
        visit(chunk)
      }
      const bytes = [...firstLoad].reduce((sum, { code }) => sum + gzipSync(code).length, 0)
      const size = `${(bytes / 1000).toFixed(1)} KB`
      if (bytes > kilobytes * 1000)
        this.error(`The first load has ${size} of compressed script; the limit is ${kilobytes} KB.`)
      this.info(`first load: ${size} of compressed script in ${firstLoad.size} files`)
    },
  }
}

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

import { sep } from 'node:path'
import type { Plugin, ViteDevServer } from 'vite'
import type { LocalServers, localServers } from '../server/worlds'

/** Puts the local server behind the page, both while developing and in front of a production build. */
export function localServer(): Plugin {
  let origin = ''
  const load = async (former?: LocalServers) => {
    const { runnerImport } = await import('vite')
    const { module } = await runnerImport<{ localServers: typeof localServers }>('/server/worlds.ts')
    return module.localServers(origin, former)
  }
  return {
    name: 'local-server',
    configResolved(config) {
      origin = config.env.VITE_API_BASE_URL
    },
    configureServer(server) {
      const reload = (former?: LocalServers) =>
        load(former).catch((fault) => {
          server.config.logger.error(`The local server can't take up a change: ${fault}`)
          return former
        })
      // The page need not wait for the server; its first request does.
      let servers = reload()
      onChangeIn('server', server, () => {
        servers = servers.then(reload)
      })
      server.middlewares.use((request, response, next) => {
        void servers.then((loaded) => (loaded ? loaded.middleware(request, response, next) : next()))
      })
    },
    async configurePreviewServer(server) {
      server.middlewares.use((await load()).middleware)
    },
  }
}

/** Tells of changes in a folder once they have come to rest: an editor or a merge writes many files at a time. */
function onChangeIn(folder: string, { config, watcher }: ViteDevServer, tell: () => void): void {
  const place = `${config.root}/${folder}/`.replaceAll('/', sep)
  let rest: ReturnType<typeof setTimeout>
  watcher.add(place)
  watcher.on('all', (_event, file) => {
    if (!file.startsWith(place) || file.includes('.test.')) return
    clearTimeout(rest)
    rest = setTimeout(tell, 200)
  })
}

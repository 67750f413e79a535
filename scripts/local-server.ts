import type { Plugin } from 'vite'
import type { localServers } from '../server/worlds'

/** Puts the local server behind the page, both while developing and in front of a production build. */
export function localServer(): Plugin {
  let origin = ''
  const load = async () => {
    const { runnerImport } = await import('vite')
    const { module } = await runnerImport<{ localServers: typeof localServers }>('/server/worlds.ts')
    return module.localServers(origin)
  }
  return {
    name: 'local-server',
    configResolved(config) {
      origin = config.env.VITE_API_BASE_URL
    },
    async configureServer(server) {
      server.middlewares.use((await load()).middleware)
    },
    async configurePreviewServer(server) {
      server.middlewares.use((await load()).middleware)
    },
  }
}

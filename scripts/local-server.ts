import type { Plugin } from 'vite'
import type { LocalServers } from '../server/worlds'

/** Puts the local server behind the page, both while developing and in front of a production build. */
export function localServer(): Plugin {
  const load = async () => {
    const { runnerImport } = await import('vite')
    const { module } = await runnerImport<{ localServers: () => LocalServers }>('/server/worlds.ts')
    return module.localServers()
  }
  return {
    name: 'local-server',
    async configureServer(server) {
      server.middlewares.use((await load()).middleware)
    },
    async configurePreviewServer(server) {
      server.middlewares.use((await load()).middleware)
    },
  }
}

import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const worker = 'service-worker.js'

/** Faces, pictures and films are kept once they were seen, or not at all; the map of regions weighs as much as a film. */
const isKept = (path: string) =>
  !path.startsWith('assets/country-coder') &&
  /^(index\.html|icon\.svg|app\.webmanifest|assets\/.*\.(js|css)|assets\/i18n\/.*\.json)$/.test(path)

/** Builds the service worker that keeps the app on the device, under a name that never changes, and tells it the files. */
export function keptApp(): Plugin {
  return {
    name: 'kept-app',
    apply: 'build',
    buildStart() {
      this.emitFile({ type: 'chunk', id: 'src/platform/app-keeper.ts', fileName: worker })
    },
    writeBundle({ dir = '' }) {
      const paths = readdirSync(dir, { recursive: true, encoding: 'utf8' }).map((path) => path.replaceAll('\\', '/'))
      const files = paths.filter(isKept).map((path) => {
        const hasDigest = /-[\w-]{8}\.(js|css)$/.test(path)
        const digest = hasDigest
          ? ''
          : createHash('sha256')
              .update(readFileSync(join(dir, path)))
              .digest('hex')
              .slice(0, 16)
        // Some servers lead from the file's name to the folder's, and a page may not come from such an answer.
        return [path === 'index.html' ? '' : path, digest]
      })
      const code = readFileSync(join(dir, worker), 'utf8')
      writeFileSync(join(dir, worker), `const keptFiles=${JSON.stringify(files.sort())};${code}`)
    },
  }
}

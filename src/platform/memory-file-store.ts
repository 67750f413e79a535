import type { FileStore } from './file-store'

/** For tests: files that live in memory alone. */
export function memoryFileStore(): FileStore {
  const files = new Map<string, string | Uint8Array<ArrayBuffer>>()
  const within = (prefix: string) => [...files].filter(([path]) => path.startsWith(prefix))
  const sizeOf = (content: string | Uint8Array) =>
    typeof content === 'string' ? new TextEncoder().encode(content).length : content.length
  const textOf = (content: unknown) => (typeof content === 'string' ? content : null)
  return {
    readText: async (path) => textOf(files.get(path)),
    readTexts: async (prefix) =>
      new Map(within(prefix).flatMap(([path, it]) => (typeof it === 'string' ? [[path, it] as const] : []))),
    async readBytes(path) {
      const content = files.get(path)
      return content instanceof Uint8Array ? content : null
    },
    async write(changes) {
      for (const [path, content] of Object.entries(changes)) files.set(path, content)
    },
    remove: async (path) => void files.delete(path),
    async removeAll(prefix = '') {
      for (const [path] of within(prefix)) files.delete(path)
    },
    list: async (prefix = '') => new Map(within(prefix).map(([path, content]) => [path, sizeOf(content)])),
  }
}

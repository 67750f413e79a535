export interface LocalServers {
  middleware: (request: unknown, response: unknown, next: () => void) => void
}
export const localServers = (): LocalServers => ({ middleware: (_request, _response, next) => next() })

import type { MiddlewareHandler } from 'hono'

export interface LoggedRequest {
  readonly method: string
  readonly path: string
  readonly query: Readonly<Record<string, string>>
  readonly headers: Readonly<Record<string, string>>
  /** The JSON body, when there was one. */
  readonly body: unknown
  /** 0 until the answer is made, and for ever when the connection was lost. */
  status: number
}

/** Remembers every request in the order of arrival. */
export const logRequests =
  (log: LoggedRequest[]): MiddlewareHandler =>
  async (c, next) => {
    const isJson = c.req.header('content-type')?.startsWith('application/json')
    const entry: LoggedRequest = {
      method: c.req.method,
      path: c.req.path,
      query: c.req.query(),
      headers: c.req.header(),
      body: isJson ? await c.req.json().catch(() => null) : null,
      status: 0,
    }
    log.push(entry)
    await next()
    entry.status = c.res.status
  }

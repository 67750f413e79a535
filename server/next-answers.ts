import type { Context, MiddlewareHandler } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { refuse } from './refusal'

/** What goes wrong with the next answers. */
export interface Trouble {
  /** For how many answers; one unless said otherwise. */
  readonly times?: number | 'always'
  readonly delayMs?: number
  /** Answers with this status in place of the true answer; the request has no effect. */
  readonly status?: ContentfulStatusCode
  /** What such an answer carries: the server's own envelope, or a gateway's page. */
  readonly body?: 'envelope' | 'html'
  readonly retryAfter?: string
  /** Why it fails, in the server's own words; without, the service is out of order. */
  readonly code?: string
  readonly params?: Readonly<Record<string, string>>
  /** Loses the connection before the request arrives, or only after it has had its effect. */
  readonly drop?: 'request' | 'answer'
  /** The next answers, this many, go out in reverse order. */
  readonly reorder?: number
}

/** Not an `Error`, so that the router lets it through to whoever holds the connection. */
export const connectionLost = Symbol('connection lost')

interface Rule {
  readonly path: string
  readonly trouble: Trouble
  left: number
  readonly held: (() => void)[]
}

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** Makes the server delay, fail, lose or reorder what it would answer next. */
export class NextAnswers {
  private rules: Rule[] = []

  /** For requests whose path begins with the given one. */
  add(path: string, trouble: Trouble): void {
    const { times = trouble.reorder ?? 1 } = trouble
    this.rules.push({ path, trouble, left: times === 'always' ? Number.POSITIVE_INFINITY : times, held: [] })
  }

  clear(): void {
    this.rules = []
  }

  readonly middleware: MiddlewareHandler = async (c, next) => {
    const rule = this.rules.find(({ path, left }) => left > 0 && c.req.path.startsWith(path))
    if (!rule) return next()
    rule.left--
    const { trouble } = rule
    if (trouble.drop === 'request') throw connectionLost
    if (trouble.status === undefined) await next()
    if (trouble.delayMs) await pause(trouble.delayMs)
    if (trouble.reorder) await inReverse(rule, trouble.reorder)
    if (trouble.drop === 'answer') throw connectionLost
    return trouble.status === undefined ? undefined : failedAnswer(c, trouble.status, trouble)
  }
}

async function inReverse({ held }: Rule, count: number): Promise<void> {
  const turn = new Promise<void>((resolve) => held.push(resolve))
  if (held.length === count) void letGo(held)
  await turn
}

async function letGo(held: (() => void)[]): Promise<void> {
  while (held.length > 0) {
    held.pop()?.()
    await pause(10)
  }
}

function failedAnswer(c: Context, status: ContentfulStatusCode, trouble: Trouble): Response {
  const { body = 'envelope', retryAfter, params } = trouble
  const code = trouble.code ?? (status === 401 ? 'unauthorized' : 'service_unavailable')
  if (retryAfter !== undefined) c.header('retry-after', retryAfter)
  if (body === 'html') return c.html('<!doctype html><title>Maintenance</title><h1>Back soon</h1>', status)
  return refuse(c, { status, code, params })
}

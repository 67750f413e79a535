import type { Context } from 'hono'
import { Refusal } from './refusal'

const largestPage = 2000

/** How many items a request wants. */
export function limitOf(c: Context, otherwise = 20): number {
  const asked = c.req.query('limit')
  if (asked === undefined) return otherwise
  const limit = Number(asked)
  if (!Number.isInteger(limit) || limit < 1) throw new Refusal(400, 'invalid_value', { field: 'limit' })
  return Math.min(limit, largestPage)
}

/**
 * The page that a request asks for. A cursor names the last item that was sent and its place, so that what was added or
 * removed since neither repeats an item nor leaves one out.
 */
export function pageOf<T>(c: Context, items: readonly T[], idOf: (item: T) => string, limit = limitOf(c)) {
  const page = items.slice(startOf(c.req.query('cursor'), items, idOf)).slice(0, limit)
  const last = page.at(-1)
  const place = last === undefined ? items.length : items.indexOf(last) + 1
  return { items: page, next_cursor: last !== undefined && place < items.length ? `${place}.${idOf(last)}` : null }
}

function startOf<T>(cursor: string | undefined, items: readonly T[], idOf: (item: T) => string): number {
  if (!cursor) return 0
  const [, place, id] = /^(\d+)\.(.+)$/.exec(cursor) ?? []
  if (!place) throw new Refusal(400, 'invalid_value', { field: 'cursor' })
  const known = items.findIndex((item) => idOf(item) === id)
  return known < 0 ? Number(place) : known + 1
}

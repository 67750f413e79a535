import { jsonList, jsonMap, jsonString } from '../../core/json'
import { apiPath } from '../../net/api-path'
import type { HttpUtil } from '../../net/http-util'
import type { ReaderContentCache, ReaderContentKey } from '../reader/reader-content-cache'

/** Where the first tab begins. */
export const homeQuestion = {
  path: '/api/v1/reader/home',
  options: { authMode: 'optionalToken', queryParameters: { limit: 20, include_essays: true } },
} as const

export const openingPath = (workId: string) => apiPath`/api/v1/reader/works/${workId}/trial`

export const openingPlace = (workId: string): ReaderContentKey => ({
  workId,
  contentId: `trial:${workId}`,
  edition: 'auto',
})

/**
 * Fetches the feed and the opening that it begins with, while the code that shows them is still on its way. Knows nothing of
 * their models, which come with that code. What the device has from last time is read into memory and returned; the page itself
 * asks whether there is something newer.
 */
export async function bringFirstWords(http: HttpUtil, openings: ReaderContentCache): Promise<string | null> {
  const { path, options } = homeQuestion
  const kept = http.peek(path, options)
  const feed = jsonMap(kept ? kept.data : await http.askAhead(path, options))
  const [workId] = jsonList(feed, 'works', (work) => jsonString(work, 'work_id'))
  if (!workId) return null
  if (kept) return (await openings.read(openingPlace(workId)))?.json ?? null
  await http.askAhead(openingPath(workId), { authMode: 'optionalToken' })
  return null
}

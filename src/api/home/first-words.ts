import { jsonList, jsonMap, jsonString } from '../../core/json'
import { apiPath } from '../../net/api-path'
import type { HttpUtil } from '../../net/http-util'

/** Where the first tab begins. */
export const homeQuestion = {
  path: '/api/v1/reader/home',
  options: { authMode: 'optionalToken', queryParameters: { limit: 20, include_essays: true } },
} as const

export const openingPath = (workId: string) => apiPath`/api/v1/reader/works/${workId}/trial`

/**
 * Asks for the feed and for the opening that it begins with, while the code that shows them is still on its way. Knows nothing
 * of their models, which come with that code. For a device that has a feed from last time there is no hurry.
 */
export async function askForFirstWords(http: HttpUtil): Promise<void> {
  const { path, options } = homeQuestion
  if (http.peek(path, options)) return
  const feed = jsonMap(await http.askAhead(path, options))
  const [workId] = jsonList(feed, 'works', (work) => jsonString(work, 'work_id'))
  if (workId) await http.askAhead(openingPath(workId), { authMode: 'optionalToken' })
}

/*
 * Posts one event about recommendations just as the caller built it, and drops the answer.
 */
import { find, service } from '../../core/registry'
import { ApiClient, asMap } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

/** Tells the server which recommendations were seen and taken up. */
export class ReaderEventsApi extends ApiClient {
  async record(event: Readonly<Record<string, unknown>>, isCurrent: () => boolean): Promise<void> {
    const options = { data: event, isCurrent }
    // `isCurrent` goes to both the post and the surrounding `request`, so each can ask it.
    await this.request((http) => http.post('/api/v1/reader/events', options), asMap, { isCurrent })
  }
}

export const readerEventsApi = service('ReaderEventsApi', () => new ReaderEventsApi(find(httpUtil)))

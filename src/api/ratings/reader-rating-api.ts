import { jsonList } from '../../core/json'
import { find, service } from '../../core/registry'
import { ApiClient, asMap } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { ReaderRatingItem } from './reader-rating'

const path = '/api/v1/reader/ratings'

/** The reader's own stars. */
export class ReaderRatingApi extends ApiClient {
  list(): Promise<readonly ReaderRatingItem[]> {
    return this.request(
      (http) => http.get(path, { queryParameters: { limit: 50 } }),
      (data) => jsonList(asMap(data), 'items', ReaderRatingItem.fromJson).filter(({ workId }) => workId !== ''),
    )
  }

  /** From 1 to 5. */
  rate(workId: string, rating: number): Promise<void> {
    return this.request(
      (http) => http.post(path, { data: { work_id: workId, rating } }),
      () => {},
    )
  }
}

export const readerRatingApi = service('ReaderRatingApi', () => new ReaderRatingApi(find(httpUtil)))

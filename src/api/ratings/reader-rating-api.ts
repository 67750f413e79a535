import { date, doubleOrNull, list, type ModelOf, model, trimmed } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

/** A work that the reader has rated. */
export const ReaderRatingItem = model({
  workId: trimmed('work_id'),
  title: trimmed('title'),
  author: trimmed('author'),
  sourceLocale: trimmed('source_locale'),
  myRating: doubleOrNull('my_rating'),
  updatedAt: date('updated_at'),
})
export interface ReaderRatingItem extends ModelOf<typeof ReaderRatingItem> {}

const path = '/api/v1/reader/ratings'

/** The reader's own stars. */
export class ReaderRatingApi extends ApiClient {
  list = () =>
    this.read(
      path,
      list('items', ReaderRatingItem, ({ workId }) => workId !== ''),
      {
        queryParameters: { limit: 50 },
      },
    )

  /** From 1 to 5. */
  rate = (workId: string, rating: number) => this.write('POST', path, null, { data: { work_id: workId, rating } })
}

export const readerRatingApi = service('ReaderRatingApi', () => new ReaderRatingApi(find(httpUtil)))

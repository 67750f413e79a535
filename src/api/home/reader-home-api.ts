import { type Field, flag, list, type ModelOf, model, object, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ReaderFeedCollection } from '../collections/collection'
import { hasEssayId, ReaderEssay } from '../essays/essay'
import { ReaderWorkCardResponse, ReaderWorkStats } from '../works/reader-work'
import { homeQuestion } from './first-words'

/** A work in a feed, and how others have taken it. */
export const ReaderFeedWork = model(
  {
    work: ReaderWorkCardResponse,
    stats: object('stats', ReaderWorkStats),
    /** The reader has seen it before. */
    viewed: flag('viewed'),
  },
  { hasCover: ({ work }) => Boolean(work.coverUrl?.trim()) },
)
export interface ReaderFeedWork extends ModelOf<typeof ReaderFeedWork> {}

const textOrNothing =
  (key: string): Field<string | null> =>
  (map) => {
    const value = map[key] ?? null
    if (value !== null && typeof value !== 'string') throw invalidResponse()
    return value
  }

/** What all kinds of recommendations have. */
export const recommended = {
  /** Goes back to the server with reports of what the reader saw, to tell which answer they mean. */
  requestId: textOrNothing('rec_request_id'),
  locale: text('locale'),
  works: list('works', ReaderFeedWork),
  collections: list('collections', ReaderFeedCollection),
}

/** Openings to read, with booklists and essays between them. */
export const ReaderHomeResponse = model({
  ...recommended,
  nextCursor: textOrNothing('next_cursor'),
  essays: list('essays', ReaderEssay, hasEssayId),
})
export interface ReaderHomeResponse extends ModelOf<typeof ReaderHomeResponse> {}

/** What the server thinks the reader will like. */
export class ReaderHomeApi extends ApiClient {
  home = (cursor?: string) =>
    this.read(homeQuestion.path, ReaderHomeResponse, {
      ...homeQuestion.options,
      queryParameters: { ...homeQuestion.options.queryParameters, cursor },
    })
}

export const readerHomeApi = service('ReaderHomeApi', () => new ReaderHomeApi(find(httpUtil)))

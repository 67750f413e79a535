/*
 * Reads and clears the reader's traces on the server: the last place in a work, works and
 * discussions viewed recently, and the statistics of the week. Every method is a single request,
 * and nothing is kept here between calls. Listings read the `items` of an answer into models,
 * while the deleting methods pass no model.
 */
import { date, doubleOrNull, list, type ModelOf, model, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { ReaderWeeklyReadingStats } from './reading-stats'
import { ReaderRecentDiscussion, ReaderRecentlyViewedItem } from './recently-viewed'

/** Where an account last read in a work, on whichever device. */
export const ReaderReadingHistoryItem = model({
  workId: text('work_id'),
  chapterId: text('chapter_id'),
  title: text('title'),
  /** How much of the whole work lies before it: from 0 to 1. */
  progressRatio: doubleOrNull('progress_ratio'),
  updatedAt: date('updated_at'),
})
export interface ReaderReadingHistoryItem extends ModelOf<typeof ReaderReadingHistoryItem> {}

const viewedPath = '/api/v1/reader/recently-viewed'
/**
 * Built on `viewedPath`, so changing that one moves the discussions too.
 */
const discussionsPath = `${viewedPath}/discussions`

/** What the server keeps of a reader's way through the library. */
export class ReaderReadingHistoryApi extends ApiClient {
  /** The newest first. */
  list = (limit = 50) =>
    this.read('/api/v1/reader/reading-history', list('items', ReaderReadingHistoryItem), { queryParameters: { limit } })

  /**
   * The limit is fixed at 50, whereas `list` lets the caller choose and `recentDiscussions` sends
   * none.
   */
  recentlyViewed = () =>
    this.read(viewedPath, list('items', ReaderRecentlyViewedItem), { queryParameters: { limit: 50 } })
  recentDiscussions = () => this.read(discussionsPath, list('items', ReaderRecentDiscussion))

  clearRecentlyViewed = () => this.write('DELETE', viewedPath)
  clearRecentDiscussions = () => this.write('DELETE', discussionsPath)
  /**
   * Only the id goes through `apiPath`. The prefix is joined outside the tag, so its slashes are
   * not treated as part of an inserted value.
   */
  deleteRecentlyViewed = (workId: string) => this.write('DELETE', `${viewedPath}/${apiPath`${workId}`}`)
  deleteRecentDiscussion = (postId: string) => this.write('DELETE', `${discussionsPath}/${apiPath`${postId}`}`)

  weeklyStats = () => this.read('/api/v1/reader/reading-stats/weekly', ReaderWeeklyReadingStats)
}

export const readerReadingHistoryApi = service(
  'ReaderReadingHistoryApi',
  () => new ReaderReadingHistoryApi(find(httpUtil)),
)

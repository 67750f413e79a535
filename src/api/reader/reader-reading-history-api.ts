import { date, doubleOrNull, list, type ModelOf, model, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { ReaderWeeklyReadingStats } from './reading-stats'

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

/** What the server keeps of a reader's way through the library. */
export class ReaderReadingHistoryApi extends ApiClient {
  /** The newest first. */
  list = (limit = 50) =>
    this.read('/api/v1/reader/reading-history', list('items', ReaderReadingHistoryItem), { queryParameters: { limit } })

  weeklyStats = () => this.read('/api/v1/reader/reading-stats/weekly', ReaderWeeklyReadingStats)
}

export const readerReadingHistoryApi = service(
  'ReaderReadingHistoryApi',
  () => new ReaderReadingHistoryApi(find(httpUtil)),
)

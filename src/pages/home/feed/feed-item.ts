import type { ReaderFeedCollection } from '../../../api/collections/collection'
import type { ReaderEssay } from '../../../api/essays/essay'
import type { ReaderEssayCard } from '../../../api/essays/essay-card'
import type { ReaderFeedWork } from '../../../api/home/reader-home-api'
import { type RecommendationAttribution, readerEventReporter } from '../../../common/works/reader-event-reporter'
import { workCommentCountSession } from '../../../common/works/work-comment-counts'
import { type Read, Superseded } from '../../../core/latest'
import { find } from '../../../core/registry'
import { dismissedCollections, dismissedWorks } from '../../../core/storage/home-dismissals'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { asFailure, type Failure } from '../../../platform/failure'
import { mergeByPosition } from './merge-by-position'

interface Keyed {
  /** Tells the same thing in another answer. */
  readonly key: string
}

export interface FeedWorkItem extends Keyed {
  readonly kind: 'work'
  readonly feedWork: ReaderFeedWork
  readonly attribution: RecommendationAttribution | null
}

export interface FeedBooklistItem extends Keyed {
  readonly kind: 'booklist'
  readonly booklist: ReaderFeedCollection
}

interface FeedEssayItem<Essay> extends Keyed {
  readonly kind: 'essay'
  readonly essay: Essay
}

/** One thing in a feed. The openings show essays whole, the glance only what a card says of them. */
export type FeedItem<Essay = ReaderEssay> = FeedWorkItem | FeedBooklistItem | FeedEssayItem<Essay>

interface Recommended<Essay> {
  readonly requestId: string | null
  readonly locale: string
  readonly works: readonly ReaderFeedWork[]
  readonly collections: readonly ReaderFeedCollection[]
  readonly essays: readonly Essay[]
}

/** A question for such an answer, of which pages that show the same works hear as well. */
export const recommendations = <Answer extends Recommended<unknown>>(
  read: Read<Answer>,
  onFailure: (failure: Failure) => void,
): Read<Answer> => ({
  ...read,
  ask: async (isCurrent) => {
    try {
      const answer = await read.ask(isCurrent)
      const counts = answer.works.map(({ work, stats }) => ({ workId: work.workId, commentCount: stats.commentCount }))
      find(workCommentCountSession).learn(counts)
      return answer
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!(failure instanceof Superseded)) onFailure(failure)
      throw failure
    }
  },
})

/** An answer as one list, without what the reader has dismissed. `offset` tells how many works came before. */
export function feedItemsOf<Essay extends ReaderEssay | ReaderEssayCard>(
  { works, collections, essays, requestId, locale }: Recommended<Essay>,
  offset = 0,
): readonly FeedItem<Essay>[] {
  const storage = find(localStorageService)
  const reporter = find(readerEventReporter)
  const noBooklists = dismissedCollections.ids(storage)
  // A work that comes twice would move what has its place among the others.
  const seen = new Set(dismissedWorks.ids(storage))
  const batch = { requestId, locale, workIds: works.map(({ work }) => work.workId), offset }
  return mergeByPosition<FeedItem<Essay>>(
    works
      .filter(({ work }) => !seen.has(work.workId) && seen.add(work.workId))
      .map((feedWork) => {
        const { workId } = feedWork.work
        return { kind: 'work', key: `work:${workId}`, feedWork, attribution: reporter.attributionOf(workId, batch) }
      }),
    collections
      .filter(({ collectionId }) => !noBooklists.has(collectionId))
      .map((booklist) => ({
        item: { kind: 'booklist', key: `booklist:${booklist.collectionId}`, booklist },
        position: booklist.position,
      })),
    essays.map((essay) => ({
      item: { kind: 'essay', key: `essay:${essay.essayId}`, essay },
      position: essay.position,
    })),
  )
}

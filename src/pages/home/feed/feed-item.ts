import type { ReaderFeedCollection } from '../../../api/collections/collection'
import type { ReaderEssay, ReaderEssayCard } from '../../../api/essays/essay'
import type { ReaderFeedWork } from '../../../api/home/reader-home-api'
import type { HomeDismissals } from '../../../core/storage/home-dismissals'
import { dismissedCollections, dismissedWorks } from '../../../core/storage/home-dismissals'
import type { LocalStorageService } from '../../../core/storage/local-storage-service'
import { mergeByPosition } from './merge-by-position'

interface Keyed {
  /** Tells the same thing in another answer. */
  readonly key: string
}

export interface FeedWorkItem extends Keyed {
  readonly kind: 'work'
  readonly feedWork: ReaderFeedWork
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
  readonly works: readonly ReaderFeedWork[]
  readonly collections: readonly ReaderFeedCollection[]
  readonly essays: readonly Essay[]
}

/** An answer as one list, without what the reader has dismissed. */
export function feedItemsOf<Essay extends ReaderEssay | ReaderEssayCard>(
  { works, collections, essays }: Recommended<Essay>,
  storage: LocalStorageService,
): readonly FeedItem<Essay>[] {
  const isDismissed = (dismissals: HomeDismissals) => {
    const ids = dismissals.ids(storage)
    return (id: string) => ids.has(id)
  }
  const [isWorkGone, isBooklistGone] = [isDismissed(dismissedWorks), isDismissed(dismissedCollections)]
  return mergeByPosition<FeedItem<Essay>>(
    works
      .filter(({ work }) => !isWorkGone(work.workId))
      .map((feedWork) => ({ kind: 'work', key: `work:${feedWork.work.workId}`, feedWork })),
    collections
      .filter(({ collectionId }) => !isBooklistGone(collectionId))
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

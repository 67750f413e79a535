import { signal } from '@preact/signals'
import { readerCollectionApi } from '../../../api/collections/reader-collection-api'
import { type ReaderFeedActivity, readerActivityApi } from '../../../api/shelf/reader-activity-api'
import { myCollectionsSession } from '../../../common/booklists/my-collections-session'
import { PagedList } from '../../../common/lists/paged-list'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'

/** What the feed can be narrowed to, by the name of its text. */
const types = {
  all: null,
  updates: 'update',
  newWorks: 'new_work',
  collections: 'booklist',
  discussions: 'discussion',
  reviews: 'review',
  essays: 'essay',
} as const
export type ShelfFeedFilter = keyof typeof types
export const shelfFeedFilters = Object.keys(types) as readonly ShelfFeedFilter[]

/** Tells a discussion of a booklist, which has a page of its own, from what else happens there. */
export const isDiscussion = ({ type, targetType, targetId, activityId }: ReaderFeedActivity): boolean =>
  type === 'discussion' && targetType === 'collection' && targetId !== '' && activityId !== ''

/** News of whom and what the reader follows. Loaded when the reader first looks at it. */
export class ShelfFeed {
  private readonly collections = find(readerCollectionApi)
  private readonly mine = find(myCollectionsSession)
  readonly filter = signal<ShelfFeedFilter>('all')
  readonly list: PagedList<ReaderFeedActivity>

  constructor(private readonly loads: Latest) {
    const api = find(readerActivityApi)
    const isWanted = (activity: ReaderFeedActivity) => this.isWanted(activity)
    this.list = new PagedList(loads, api.feed, ({ activityId }) => activityId, { startsLater: true, isWanted })
  }

  isWanted = ({ type, targetType, targetId }: ReaderFeedActivity): boolean => {
    const wanted = types[this.filter.value]
    const isDeleted = targetType === 'collection' && this.mine.withoutDeleted([{ collectionId: targetId }]).length === 0
    return !isDeleted && (wanted === null || type === wanted)
  }

  open = (): void => {
    if (this.list.isLoading.peek() && !this.loads.busy.peek()) void this.list.load()
  }

  reloadInNewLanguage = (): void => {
    if (!this.list.isLoading.peek() || this.loads.busy.peek()) void this.list.refresh()
  }

  /** The reader comes back from a discussion, where much may have changed. */
  refreshDiscussion = async ({ targetId, activityId }: ReaderFeedActivity): Promise<void> => {
    const isWanted = this.loads.guard()
    const post = await this.collections.discussionPost(targetId, activityId)
    if (!isWanted()) return
    if (post === null) this.list.remove(activityId)
    else {
      const { likeCount, replyCount: commentCount } = post
      this.list.update(activityId, (activity) => ({ ...activity, likeCount, commentCount }))
    }
  }
}

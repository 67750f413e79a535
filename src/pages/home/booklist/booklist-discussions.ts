import { signal } from '@preact/signals'
import { CollectionDiscussionStatus } from '../../../api/collections/collection-detail'
import type { ReaderBooklistDiscussionPost } from '../../../api/collections/discussion'
import { readerCollectionApi } from '../../../api/collections/reader-collection-api'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { asFailure } from '../../../platform/failure'

export interface DiscussionPreview {
  readonly posts: readonly ReaderBooklistDiscussionPost[]
  readonly status: CollectionDiscussionStatus
}

/** The first posts about the booklists in the feed, fetched when the reader comes to them. */
export class BooklistDiscussions {
  private readonly api = find(readerCollectionApi)
  private readonly previews = signal<ReadonlyMap<string, DiscussionPreview>>(new Map())
  private underWay = new Set<string>()
  /** Counts how often all were dropped: what is in view then has to be fetched again. */
  readonly round = signal(0)

  /** Null where a discussion has never been opened, and while nobody knows. */
  of(collectionId: string): DiscussionPreview | null {
    const preview = this.previews.value.get(collectionId)
    return preview && CollectionDiscussionStatus.hasOpened(preview.status) ? preview : null
  }

  ensure = async (collectionId: string): Promise<void> => {
    const { underWay } = this
    if (collectionId === '' || this.previews.peek().has(collectionId) || underWay.has(collectionId)) return
    underWay.add(collectionId)
    try {
      const { discussionStatus: status } = await this.api.detail(collectionId).ask()
      const hasPosts = CollectionDiscussionStatus.hasOpened(status)
      const posts = hasPosts ? (await this.api.discussion(collectionId).ask()).items : []
      // Else everything was reset meanwhile.
      if (underWay === this.underWay) {
        this.previews.value = new Map(this.previews.peek()).set(collectionId, { posts, status })
      }
    } catch (thrown) {
      developerLog('HomeBooklistDiscussions', 'load booklist discussion failed', asFailure(thrown))
    } finally {
      underWay.delete(collectionId)
    }
  }

  reset(): void {
    this.underWay = new Set()
    this.previews.value = new Map()
    this.round.value++
  }
}

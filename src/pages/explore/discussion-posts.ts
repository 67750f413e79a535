import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import type { ExploreDiscussionPost } from '../../api/explore/discussions'
import { requireAccount } from '../../common/guest/guest-gate'
import { OwnChoices } from '../../common/sending/own-choices'
import { find } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { BackendApiError } from '../../net/backend-api-error'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** What the reader does with posts, the same in every list where one stands: likes, and looks at the author's own words. */
export class DiscussionPosts {
  private readonly api = find(readerCollectionApi)
  private readonly likes = new OwnChoices('ExploreDiscussionSession', '讨论点赞失败')
  private readonly originals = new SignalSet<string>()

  isLiked = ({ post: { id, liked } }: ExploreDiscussionPost): boolean => this.likes.isOn(id, liked)

  likeCount = ({ post: { id, likeCount, liked } }: ExploreDiscussionPost): number =>
    this.likes.count(id, likeCount, liked)

  toggleLike = (item: ExploreDiscussionPost): void => {
    const { collectionId, post } = item
    if (!requireAccount('like')) return
    const save = async () => {
      try {
        await this.api.toggleDiscussionLike(collectionId, post.id)
      } catch (thrown) {
        // Some discussions are for members; a heart that only jumps back would tell nobody.
        const mustJoin = thrown instanceof BackendApiError && thrown.code === 'collection_discussion_join_required'
        if (mustJoin) VarnelToast.show(textNow(VarnelBooklistDetailPageText).joinRequiredMessage)
        throw thrown
      }
    }
    const read = async () => (await this.api.discussionPost(collectionId, post.id))?.liked ?? post.liked
    void this.likes.choose(post.id, !this.isLiked(item), { save, read, flips: true })
  }

  showsSource = ({ post }: ExploreDiscussionPost): boolean => post.hasSourceToggle && this.originals.has(post.id)

  toggleSource = ({ post }: ExploreDiscussionPost): void => this.originals.toggle(post.id)

  /** The first line, as a title, and the rest. */
  textOf(item: ExploreDiscussionPost): { readonly title: string; readonly body: string } {
    const { body, sourceBody } = item.post
    const [title = '', ...rest] = ((this.showsSource(item) && sourceBody) || body).trim().split('\n')
    return { title: title.trim(), body: rest.join('\n').trim() }
  }

  /** Another reader likes other posts. */
  forgetLikes = (): void => this.likes.reset()

  /** Everything is read in another language now. */
  forgetOriginals = (): void => this.originals.clear()
}

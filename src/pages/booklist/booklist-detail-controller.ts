/*
 * Holds the state of one booklist's page and joins its parts: a core that loads the booklist, and
 * tags, catalog, notices, management and discussion built on that core. The loaded detail comes
 * out of the core as a signal, and the tips, the subscription and its count follow from it. Which
 * tab is shown depends on two things: the tab that was asked for and whether there is a discussion
 * at all. Views read the computed signals, while the actions use peek, since they need a value
 * just once.
 */
import { computed, effect, signal, untracked } from '@preact/signals'
import { CollectionDiscussionStatus } from '../../api/collections/collection-detail'
import { collectionSubscriptionSession } from '../../common/booklists/collection-subscription-session'
import { TippableWorks } from '../../common/coins/tippable-works'
import { requireAccount } from '../../common/guest/guest-gate'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { BooklistCatalog } from './booklist-catalog'
import { BooklistCore } from './booklist-core'
import { BooklistDiscussion } from './booklist-discussion'
import { BooklistManagement } from './booklist-management'
import { BooklistNotices } from './booklist-notices'
import { BooklistTags } from './booklist-tags'
import { lendDiscussion } from './discussion-post-controller'

type BooklistDetailTab = 'catalog' | 'discussion'

/** An author's own list may be long; tips go to the first works. */
const mostTippable = 20

/** The page of one booklist. What it shows belongs to the core and the matters around it. */
export class BooklistDetailController extends PageController {
  readonly core: BooklistCore
  readonly tags: BooklistTags
  readonly catalog: BooklistCatalog
  readonly discussion: BooklistDiscussion
  readonly notices: BooklistNotices
  readonly management: BooklistManagement
  readonly tips = new TippableWorks(this.latest())
  private readonly subscriptions = find(collectionSubscriptionSession)
  /** Rises when the reader wants to write. */
  readonly writingWishes = signal(0)
  /**
   * The tab asked for, which may differ from the one shown. A wish for the discussion is kept
   * while there is none: `tab` says 'catalog' until hasDiscussion turns true, then switches by
   * itself.
   */
  private readonly wantedTab = signal<BooklistDetailTab>('catalog')

  constructor(private readonly args: BooklistDetailArgs) {
    super()
    const { collectionId, place } = args
    const { discussionId, replyId, openDiscussion } = place
    // The core comes first because the other parts take it in their constructors; the catalog
    // needs the tags as well.
    this.core = new BooklistCore(this, collectionId)
    this.tags = new BooklistTags(this.core)
    this.catalog = new BooklistCatalog(this.core, this.tags)
    this.notices = new BooklistNotices(this.core)
    this.management = new BooklistManagement(this.core)
    // A replyId counts only along with a discussionId; alone it is dropped.
    this.discussion = new BooklistDiscussion(this.core, discussionId ? { postId: discussionId, replyId } : null)
    if (discussionId || openDiscussion) this.wantedTab.value = 'discussion'
    this.watch(
      () => this.core.detail.value,
      (detail) => {
        // While detail is null the comparison is false, which empties the tips. An author
        // collection of 35 books that the reader doesn't own gives the first 20.
        const isOfAuthor = detail?.collectionType === 'author_collection' && !detail.owned
        this.tips.set(isOfAuthor ? detail.books.slice(0, mostTippable) : [])
      },
    )
    void this.core.open()
  }

  /** Also closed discussions can be read; before one opens, its owner sees the posts that are there already. */
  readonly hasDiscussion = computed(() => {
    // With the status not opened, 3 existing posts still give true; no opening, or one with 0
    // posts, gives false.
    const hasOpened = CollectionDiscussionStatus.hasOpened(this.core.discussionStatus.value)
    return hasOpened || (this.management.opening.value?.existingPostCount ?? 0) > 0
  })
  readonly tab = computed(() => (this.hasDiscussion.value ? this.wantedTab.value : 'catalog'))

  readonly isSubscribed = computed(() => {
    const detail = this.core.detail.value
    return detail !== null && this.subscriptions.isSubscribed(detail)
  })
  readonly subscriberCount = computed(() => {
    const detail = this.core.detail.value
    return detail ? this.subscriptions.displayCount(detail) : 0
  })

  override hasChanges(): boolean {
    return this.discussion.hasUnsavedRules()
  }

  selectTab = (tab: BooklistDetailTab): void => {
    this.wantedTab.value = tab
  }

  toggleSubscription = (): void => {
    const detail = this.core.detail.peek()
    // The detail is checked first, so nobody is asked for an account before there is something to
    // subscribe to.
    if (detail && requireAccount('collection')) void this.subscriptions.toggle(detail)
  }

  join = async (): Promise<void> => {
    if (await this.discussion.membership.join()) this.selectTab('discussion')
  }

  /** Leads to where posts are written. */
  startWriting = (): void => {
    this.selectTab('discussion')
    // A counter rather than a flag, so that a second wish is a change too and reaches whoever
    // watches it. Without an account the tab still switches, but the count stays.
    if (requireAccount('comment')) this.writingWishes.value++
  }

  refresh = async (): Promise<void> => {
    const [hasPosts] = await Promise.all([this.discussion.refresh(), this.core.load()])
    // Failed posts matter only where there is a discussion: with hasPosts false and no discussion,
    // the core's failure alone decides.
    const isUpToDate = (hasPosts || !this.hasDiscussion.peek()) && !this.core.failure.peek()
    // Without anything to show, the page says it itself.
    if (!isUpToDate && !this.isClosed && !this.core.trouble.peek()) {
      VarnelToast.show(textNow(VarnelBooklistDetailPageText).loadFailed)
    }
  }

  openPost = (postId: string, replyId?: string): void => {
    const args = new BooklistDetailArgs(this.core.collectionId, { discussionId: postId, replyId })
    // Lending comes before the push and uses the very args object that the route gets.
    lendDiscussion(args, this.discussion)
    void navigator.push('/discussion-detail', args)
  }

  deleteBooklist = async (): Promise<boolean> => {
    const isDeleted = await this.management.delete()
    if (isDeleted) navigator.closePageOf(this)
    return isDeleted
  }

  /** For who comes from a notice about a post: it opens once the discussion turns out to be there. */
  protected override onReady(): void {
    const { discussionId, replyId } = this.args.place
    if (!discussionId) return
    let isOpened = false
    this.onClose(
      effect(() => {
        // The flag keeps the post from opening again should the discussion go and come back.
        // Untracked keeps signals read while opening from becoming triggers of this effect.
        if (isOpened || !this.hasDiscussion.value) return
        isOpened = true
        untracked(() => this.openPost(discussionId, replyId))
      }),
    )
  }
}

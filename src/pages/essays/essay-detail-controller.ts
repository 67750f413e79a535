import { signal } from '@preact/signals'
import type { ReaderEssay } from '../../api/essays/essay'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { SafetyTargetType } from '../../api/safety/safety-target'
import { type EssayMark, essaySession } from '../../common/essays/essay-session'
import { requireAccount } from '../../common/guest/guest-gate'
import type { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { sentWords } from '../../common/sending/sent-words'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { sendAgain, untilGone } from '../../net/sent'
import type { Failure } from '../../platform/failure'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { EssayCommentSession } from './essay-comment-session'
import { openEssayComments } from './essay-comment-sheet'

const unmarked: EssayMark = { isOn: false, count: 0 }

/** One essay, and what readers do with it. */
export class EssayDetailController extends PageController {
  private readonly api = find(readerEssayApi)
  private readonly session = find(essaySession)
  private readonly loads = this.latest()
  private readonly loaded = signal<ReaderEssay | null>(null)
  private readonly deleting = signal(false)
  readonly comments: EssayCommentSession

  constructor(private readonly args: EssayDetailArgs) {
    super()
    this.comments = new EssayCommentSession(this, args.essayId)
    // Whose essay it is, and what they like, is another matter for another reader.
    this.loads.onAccountChange(() => void this.load())
  }

  get essay() {
    return this.loaded
  }

  /** Why there is nothing to show. */
  get failure(): Failure | null {
    return this.loaded.value || this.loads.busy.value ? null : this.loads.failure.value
  }

  get isDeleting() {
    return this.deleting
  }

  get like(): EssayMark {
    const essay = this.loaded.value
    return this.session.like(this.args.essayId, essay ? { isOn: essay.liked, count: essay.likeCount } : unmarked)
  }

  get favorite(): EssayMark {
    const essay = this.loaded.value
    const known = essay ? { isOn: essay.favorited, count: essay.favoriteCount } : unmarked
    return this.session.favorite(this.args.essayId, known)
  }

  get commentCount(): number {
    return this.session.commentCount(this.args.essayId, this.loaded.value?.commentCount ?? 0)
  }

  protected override onReady(): void {
    void this.open()
  }

  /** What the device has of it shows at once; only the server's word counts for likes and numbers. */
  load = async (): Promise<void> => {
    const read = this.api.detail(this.args.essayId)
    this.loaded.value ??= read.kept()?.value ?? null
    await this.loads.run(read.ask, (essay) => {
      this.loaded.value = essay
      this.session.remember(essay)
    })
  }

  openComments = (): Promise<void> => openEssayComments(this.comments)

  toggleLike = (): void => {
    if (requireAccount('like')) void this.session.toggleLike(this.args.essayId, this.like)
  }

  toggleFavorite = (): void => {
    if (requireAccount('like')) void this.session.toggleFavorite(this.args.essayId, this.favorite)
  }

  /** None for the reader's own essay. */
  get report(): (() => void) | undefined {
    const essay = this.loaded.value
    if (!essay || essay.isOwner) return undefined
    return openSafetyCallback(SafetyTargetType.essay, essay.essayId, { authorId: essay.author.userId })
  }

  edit = async (): Promise<void> => {
    const isChanged = await navigator.push('/create-center/essay-compose', this.args.essayId)
    if (isChanged === true && !this.isClosed) await this.load()
  }

  /** The page goes with the essay, also when the reader has opened others over it. */
  remove = async (): Promise<void> => {
    if (this.deleting.peek() || this.isClosed) return
    const { essayId } = this.args
    const text = textNow(VarnelEssaysPageText)
    this.deleting.value = true
    const sent = await sendAgain(untilGone(() => this.api.delete(essayId)))
    this.deleting.value = false
    VarnelToast.show(sentWords(sent, text.deleteFailed) ?? text.deleted)
    if (sent.end !== 'done') return
    this.session.markDeleted(essayId)
    navigator.closePageOf(this)
  }

  /** Who was told of a comment is led to it. */
  private async open(): Promise<void> {
    const { missingComment, commentId, replyId, openComments } = this.args.place
    await this.load()
    if (!this.loaded.peek() || this.isClosed) return
    const text = textNow(VarnelEssaysPageText)
    if (missingComment) VarnelToast.show(text.commentUnavailable)
    else if (commentId) {
      const found = await this.comments.seek(commentId, replyId)
      if (this.isClosed) return
      if (found !== 'found') {
        VarnelToast.show(found === 'missing' ? text.commentUnavailable : text.commentsLoadFailed)
        return
      }
      await this.openComments()
      this.comments.focusedId.value = null
    } else if (openComments) await this.openComments()
  }
}

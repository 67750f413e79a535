import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type {
  CollectionDiscussionHighlights,
  ReaderBooklistDiscussionListResponse,
  ReaderBooklistDiscussionPost,
} from '../../api/collections/discussion'
import type { CommentReviewState, ReaderCommentReply, ReaderCommentSubmission } from '../../api/comments/comment'
import type { CommentReplySource } from '../../common/comments/comment-reply-source'
import type { TakenText } from '../../common/comments/comment-session'
import { lifeWithin, submissionList } from '../../common/comments/listed-comments'
import { ThreadedCommentSession } from '../../common/comments/threaded-comment-session'
import type { CommentText } from '../../common/comments/written-comment'
import { sentWords } from '../../common/sending/sent-words'
import { Behavior } from '../../core/behavior'
import { type Read, readAs } from '../../core/latest'
import { backendMessageOr } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import type { Failure } from '../../platform/failure'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BooklistCore } from './booklist-core'
import { BooklistMembership } from './booklist-membership'

type Post = ReaderBooklistDiscussionPost
type Answer = ReaderBooklistDiscussionListResponse

export const discussionSorts = ['composite', 'likes', 'active', 'active_asc'] as const
export type BooklistDiscussionSort = (typeof discussionSorts)[number]

/** The most characters of a post, with its title. */
export const longestPost = 2000
/** Few, so that the first are there soon; then more, for who reads on. */
const repliesAtOnce = { first: 10, later: 30 }

interface WantedPost {
  readonly postId: string
  /** A reply to it that the reader came for. */
  readonly replyId?: string
  /** The page shows this post and no others. */
  readonly isAlone?: boolean
}

/** What readers say about the booklist: posts with their replies, one of them pinned, and the rules of the house. */
export class BooklistDiscussion extends ThreadedCommentSession<Post> {
  readonly membership: BooklistMembership
  readonly sort = signal<BooklistDiscussionSort>('composite')
  private readonly highlightsSignal = signal<CollectionDiscussionHighlights | null>(null)
  /** What a keeper makes of the rules waits for them while they look at the books. */
  readonly isEditingRules = signal(false)
  readonly rulesDraft = signal('')
  /** A pin or the rules are on their way. */
  readonly isChangingHighlights = signal(false)
  /** Rises with each change of them: an answer that was asked for before doesn't know of it. */
  private highlightChanges = 0

  constructor(
    readonly core: BooklistCore,
    private readonly wanted: WantedPost | null = null,
  ) {
    const life = lifeWithin(core.life)
    const { api, collectionId } = core
    const membership = new BooklistMembership(core)
    super(life, {
      source: discussionSource(core, membership, wanted),
      about: `booklist.${collectionId}`,
      idOf: ({ id }) => id,
      read: (cursor) => this.readPage(cursor),
      isWanted: ({ id }) => !wanted?.isAlone || id === wanted.postId,
      submissions: submissionList(life, () =>
        api.commentSubmissions({ targetType: 'collection_discussion_post', collectionId }),
      ),
    })
    this.membership = membership
  }

  get highlights(): ReadonlySignal<CollectionDiscussionHighlights | null> {
    return this.highlightsSignal
  }

  readonly pinned = computed(
    () => this.comments.items.value.find(({ id }) => id === this.highlightsSignal.value?.pinnedPostId) ?? null,
  )

  /** Also of the reader's own posts that waited to be checked: one that was let through would show twice. */
  refresh = async (): Promise<boolean> => {
    void this.submissions.refresh()
    return this.comments.refresh()
  }

  /** The posts stay until the server has brought them in the new order. */
  selectSort = async (sort: BooklistDiscussionSort): Promise<void> => {
    const previous = this.sort.peek()
    if (sort === previous) return
    this.sort.value = sort
    if (!(await this.refresh()) && this.sort.peek() === sort) this.sort.value = previous
  }

  /** Begins a thread; the title may be empty. Null when that failed, of which `notice` tells. */
  post = (title: string, body: string): Promise<CommentReviewState | null> =>
    title === '' ? this.submit(body) : this.submit(`${title}\n${body}`, true)

  isPinned = (postId: string): boolean => this.highlightsSignal.value?.pinnedPostId === postId

  /** A closed discussion may lose its pin, but gets no new one. */
  canPin = (postId: string): boolean =>
    this.highlightsSignal.value?.canEdit === true && (this.isPinned(postId) || this.core.isOpen.value)

  togglePin = async (postId: string): Promise<void> => {
    const pins = !this.isPinned(postId)
    const { api, collectionId } = this.core
    const isDone = await this.changeHighlights({ pinnedPostId: pins ? postId : null }, () =>
      api.pinDiscussion(collectionId, postId, pins),
    )
    const text = textNow(VarnelBooklistDetailPageText)
    if (isDone) VarnelToast.show(pins ? text.discussionPinDone : text.discussionUnpinned)
  }

  toggleRulesEditor = (): void => {
    this.rulesDraft.value = this.highlightsSignal.peek()?.rulesText ?? ''
    this.isEditingRules.value = !this.isEditingRules.peek()
  }

  readonly hasUnsavedRules = (): boolean => {
    const rules = this.highlightsSignal.peek()?.rulesText ?? ''
    return this.isEditingRules.peek() && this.rulesDraft.peek().trim() !== rules
  }

  /** What was typed stays when the server refuses it. */
  saveRules = async (): Promise<void> => {
    const rules = this.rulesDraft.peek().trim()
    const { api, collectionId } = this.core
    const send = () => api.setDiscussionRules(collectionId, rules)
    if (await this.changeHighlights({ rulesText: rules || null }, send)) this.isEditingRules.value = false
  }

  protected override holds({ parentId }: ReaderCommentSubmission): boolean {
    return parentId === null
  }

  protected override place(): Partial<ReaderCommentSubmission> {
    return {}
  }

  /** Such as that the discussion has been closed meanwhile. */
  protected override explainUnliked(failure: Failure): string {
    return backendMessageOr(failure, super.explainUnliked(failure))
  }

  protected override async send(text: CommentText): Promise<TakenText> {
    if (text.answers) return this.sendReply(text, text.answers)
    const { api, collectionId } = this.core
    const { body, isTitled = false } = text
    const sent = await this.membership.speak(() => api.postDiscussion(collectionId, body, isTitled))
    const post = this.membership.learnFrom(sent)
    Behavior.track('comment_post', { collectionId, properties: { target_type: 'collection', chars: [...body].length } })
    return this.taken(post, text, post.status)
  }

  private async changeHighlights(
    changes: Partial<CollectionDiscussionHighlights>,
    send: () => Promise<void>,
  ): Promise<boolean> {
    const highlights = this.highlightsSignal.peek()
    if (!highlights?.canEdit || this.isChangingHighlights.peek()) return false
    this.isChangingHighlights.value = true
    const sent = await sendAgain(send)
    this.isChangingHighlights.value = false
    if (sent.end === 'done') {
      this.highlightChanges++
      this.highlightsSignal.value = { ...highlights, ...changes }
      return true
    }
    VarnelToast.show(sentWords(sent, textNow(VarnelBooklistDetailPageText).loadFailed) ?? '')
    if (sent.end === 'unknown') void this.comments.refresh()
    return false
  }

  private readPage(cursor?: string): Read<Answer> {
    const { api, collectionId } = this.core
    const { highlightChanges } = this
    const postId = this.wanted?.isAlone ? this.wanted.postId : undefined
    const sort = this.core.isTestServer ? this.sort.peek() : undefined
    return readAs(api.discussion(collectionId, { postId, sort, cursor }), (answer) => {
      const isNew = !cursor && highlightChanges === this.highlightChanges
      if (isNew && this.core.isTestServer) this.highlightsSignal.value = answer.highlights
      return answer
    })
  }
}

const replyOf = (post: Post): ReaderCommentReply => ({ ...post, replyId: post.id })

function discussionSource(
  core: BooklistCore,
  membership: BooklistMembership,
  wanted: WantedPost | null,
): CommentReplySource {
  const { api, collectionId } = core
  return {
    targetType: 'collection_discussion_post',
    longest: longestPost,
    collectionId,
    admit: membership.admit,
    replies(postId, cursor) {
      const replyId = !cursor && postId === wanted?.postId ? wanted.replyId : undefined
      const limit = replyId ? undefined : repliesAtOnce[cursor ? 'later' : 'first']
      return readAs(
        api.discussionReplies(collectionId, postId, { cursor, limit, replyId }),
        ({ items, nextCursor }) => ({ items: items.map(replyOf), nextCursor }),
      )
    },
    async reply(postId, body, replyToReplyId) {
      const sent = await membership.speak(() => api.postDiscussionReply(collectionId, postId, body, replyToReplyId))
      return replyOf(membership.learnFrom(sent))
    },
    async update(id, body) {
      const post = await membership.speak(() => api.updateDiscussionPost(collectionId, id, body))
      const { status: state, editedAt, sourceLocale } = post
      return { body: post.sourceBody ?? post.body, state, editedAt, sourceLocale }
    },
    setLiked: (id) => membership.speak(() => api.toggleDiscussionLike(collectionId, id)),
    flipsLikes: true,
    remove: (id) => api.deleteDiscussionPost(collectionId, id),
  }
}

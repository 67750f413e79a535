import { computed, effect, signal, untracked } from '@preact/signals'
import type { ReaderCommentSubmission, ReaderParagraphComment } from '../../api/comments/comment'
import type { ReaderParagraphCommentSort } from '../../api/comments/reader-paragraph-comment-api'
import { compareNewestFirst } from '../../core/newest-first'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'
import type { Failure } from '../../platform/failure'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { textNow } from '../../text/use-text'
import type { ChapterCommentSource, PlaceCommentSource, ReaderParagraphCommentTarget } from './chapter-comment-source'
import type { TakenText } from './comment-session'
import { submissionList } from './listed-comments'
import type { ReaderChapterCommentStore } from './reader-chapter-comment-store'
import { ThreadedCommentSession } from './threaded-comment-session'
import type { CommentText } from './written-comment'

/** The text on this device is older than the server's. */
const staleCodes = ['chapter_source_changed', 'paragraph_content_hash_mismatch', 'invalid_anchor_offset']

/** The comments on one paragraph or on one chapter. Made and kept by the store of the page that shows the text. */
export class ReaderParagraphCommentSession extends ThreadedCommentSession<ReaderParagraphComment> {
  readonly isChapter: boolean
  private readonly create: PlaceCommentSource['create']
  private newestVersion = 0
  readonly sort = signal<ReaderParagraphCommentSort>('hot')
  /** Of a chapter: comments on paragraphs that are no longer in it. */
  readonly orphaned: OrphanedCommentSession | null

  constructor(
    life: PageController,
    private readonly chapters: ChapterCommentSource,
    readonly target: ReaderParagraphCommentTarget,
    private readonly store: ReaderChapterCommentStore,
  ) {
    const place = chapters.of(target)
    super(life, {
      source: place.actions,
      about: target.paragraphId || target.chapterId,
      idOf: ({ commentId }) => commentId,
      read: () => place.list(this.sort.peek()),
      submissions: submissionList(life, place.submissions),
    })
    this.create = place.create
    this.isChapter = target.paragraphId === ''
    const lost = this.isChapter && chapters.ofAllParagraphs?.(target)
    this.orphaned = lost ? new OrphanedCommentSession(life, lost, target.chapterId) : null
    life.onClose(effect(() => this.compareCount()))
    life.onClose(effect(() => this.compareVersion()))
  }

  readonly commentCount = computed(() => {
    if (this.isChapter) return this.comments.items.value.length
    return this.store.countOf(this.target.paragraphId, this.target.knownCount)
  })

  /** Those that the chapter's end shows, the best liked first. */
  readonly featured = computed(() => [...this.comments.items.value].sort(compareByEcho))

  selectSort = async (sort: ReaderParagraphCommentSort): Promise<void> => {
    const previous = this.sort.peek()
    const isBusy = this.comments.isLoading.peek() || this.comments.isRefreshing.peek()
    if (sort === previous || this.isChapter || isBusy) return
    this.sort.value = sort
    if (!(await this.comments.refresh()) && this.sort.peek() === sort) this.sort.value = previous
  }

  protected override holds({ parentId, paragraphId }: ReaderCommentSubmission): boolean {
    return parentId === null && (this.isChapter || paragraphId === this.target.paragraphId)
  }

  protected override place(): Partial<ReaderCommentSubmission> {
    const { chapterId, paragraphId } = this.target
    return { chapterId, paragraphId: paragraphId || null }
  }

  protected override async send(text: CommentText): Promise<TakenText> {
    if (text.answers) return this.sendReply(text, text.answers)
    const comment = await onceMoreOnDeadlock(() => this.create(text.body))
    return this.taken(comment, text, comment.status)
  }

  protected override onAdded(isListed = false): void {
    if (this.isChapter) this.chapters.onChapterCounted?.(this.target.workId, 1)
    else if (!isListed) this.store.setCount(this.target, this.commentCount.peek() + 1)
  }

  protected override onRemoved(): void {
    if (this.isChapter) this.chapters.onChapterCounted?.(this.target.workId, -1)
    else this.store.setCount(this.target, Math.max(this.comments.items.peek().length, this.commentCount.peek()) - 1)
  }

  protected override onEdited(): void {
    if (!this.isChapter) this.store.forgetChapter(this.target.chapterId)
  }

  protected override explainUnsent(failure: Failure): string {
    const isStale = failure instanceof BackendApiError && staleCodes.includes(failure.code)
    if (isStale) this.store.tellStale(this.target.chapterId)
    return backendMessageOr(failure, textNow(VarnelReaderParagraphCommentText).sendFailed)
  }

  /** The list is whole, so it may know better than the chapter's text how many comments there are. */
  private compareCount(): void {
    const { length } = this.comments.items.value
    if (this.isChapter || this.comments.isLoading.value || this.comments.failure.value) return
    untracked(() => {
      const known = this.commentCount.peek()
      if (length === 0 ? known > 0 : known < length) {
        this.store.setCount(this.target, length, length === 0 || known === 0)
      }
    })
  }

  /** Whoever commented on a newer text than this reader sees gives away that there is one. */
  private compareVersion(): void {
    const { sourceVersion, chapterId } = this.target
    const comments = [...this.comments.items.value, ...(this.orphaned?.comments.items.value ?? [])]
    const newest = Math.max(0, ...comments.map(({ anchorSourceVersion }) => anchorSourceVersion ?? 0))
    if (sourceVersion === null || newest <= Math.max(sourceVersion, this.newestVersion)) return
    this.newestVersion = newest
    untracked(() => this.store.tellStale(chapterId))
  }
}

/** Comments on paragraphs that a chapter no longer has. They can be read, answered and liked. */
export class OrphanedCommentSession extends ThreadedCommentSession<ReaderParagraphComment> {
  constructor(
    life: PageController,
    { actions, list, submissions }: Omit<PlaceCommentSource, 'create'>,
    chapterId: string,
  ) {
    super(life, {
      source: actions,
      about: `orphaned.${chapterId}`,
      idOf: ({ commentId }) => commentId,
      read: () => list('latest'),
      isWanted: ({ anchorStatus }) => anchorStatus === 'orphaned',
      submissions: submissionList(life, submissions, true),
      // Only whoever opens the chapter's comments wants to see them.
      startsLater: true,
    })
  }

  /** A change of one of them; nothing new can be written there. */
  protected override holds({ id }: ReaderCommentSubmission): boolean {
    return this.byId(id) !== null
  }

  protected override place(): Partial<ReaderCommentSubmission> {
    return {}
  }

  protected override async send(text: CommentText): Promise<TakenText> {
    if (!text.answers) throw new Error('The paragraph is gone, so only its comments can be answered')
    return this.sendReply(text, text.answers)
  }
}

/** The most liked first, then the most answered, then the newest. */
const compareByEcho = (a: ReaderParagraphComment, b: ReaderParagraphComment): number =>
  b.likeCount - a.likeCount || b.replyCount - a.replyCount || compareNewestFirst(a.createdAt, b.createdAt)

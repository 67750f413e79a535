import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import { reviewWriting } from '../../../common/comments/book-rate-sheet'
import type { ReaderParagraphCommentTarget } from '../../../common/comments/chapter-comment-source'
import { ReaderChapterCommentStore } from '../../../common/comments/reader-chapter-comment-store'
import type { ReaderParagraphCommentSession } from '../../../common/comments/reader-paragraph-comment-session'
import {
  type CommentSheetOptions,
  ReaderParagraphCommentSheet,
  type ReviewsInSheet,
} from '../../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../../common/comments/reader-work-review-session'
import { CircleComments } from '../../../common/own-books/circle-comments'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { takeTextAlong } from '../../../common/sending/typed-text'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import type { PageController } from '../../../navigation/page-controller'
import { asFailure } from '../../../platform/failure'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { OwnBook } from './own-book'
import type { OwnChapter } from './own-chapter'
import { OwnCommentSource, storedIndexOf } from './own-comment-source'

/** What the readers of a shared book say of it: behind its paragraphs, below its units, and of the whole. */
export class OwnComments {
  private readonly library = find(personalLibrarySession)
  private readonly circle: CircleComments
  readonly source: OwnCommentSource
  private readonly store: ReaderChapterCommentStore
  private reviews: ReviewsInSheet | null = null
  /** By unit, then by stored paragraph. */
  private readonly counts = new Map<string, ReadonlyMap<number, number>>()
  private readonly counted = new Set<string>()
  /** Rises when another text takes the place of one: what was opened over that closes. */
  private readonly renewals = signal(0)
  /** The comments that were opened last. */
  private opened: ReaderParagraphCommentSession | null = null

  constructor(
    private readonly core: OwnBook,
    private readonly owner: PageController,
  ) {
    this.circle = new CircleComments(core.bookId, this.meetGone)
    this.source = new OwnCommentSource(core, this.circle)
    this.store = new ReaderChapterCommentStore(
      owner,
      { onChapterStale: (unitId) => void this.renewText(unitId), onCounted: this.showCount },
      this.source,
    )
    core.pages.present = this.present
    core.watch(() => this.isOffered.value, this.showAll)
    core.watch(() => core.pages.chapters.value, this.countAll)
    // Shown paragraphs are counted anew in each text: what is said of one may belong to another.
    core.watch(
      () => core.chapter.value?.unit.view,
      () => this.renewals.value++,
    )
  }

  /** As long as the server lets the readers of the book talk. */
  readonly isOffered: ReadonlySignal<boolean> = computed(
    () => this.core.detail.value !== null && this.library.isShareCircleCommentsEnabled.value,
  )

  ofUnit = ({ chapterId }: OwnChapter): ReaderParagraphCommentSession =>
    this.store.of({ chapterId, workId: this.core.bookId, sourceVersion: null })

  /** With the reviews of the book beside them. Without a unit it is the one in view. */
  openUnit = (chapter = this.core.chapter.peek(), options?: CommentSheetOptions): void => {
    if (!chapter) return
    const closeWhen = computed(() => !this.isOffered.value)
    this.opened = this.ofUnit(chapter)
    void ReaderParagraphCommentSheet.show(this.opened, { reviews: this.bookReviews(), closeWhen, ...options })
  }

  openParagraph = (
    { paragraphId }: Pick<ReaderParagraphCommentBadge, 'paragraphId'>,
    selection?: ReaderTextSelection,
    options?: CommentSheetOptions,
  ): void => {
    const session = this.sessionOf(paragraphId)
    if (!session) return
    this.opened = session
    this.source.selected = selection?.spans[0] ?? null
    const opened = this.renewals.peek()
    const closeWhen = computed(() => !this.isOffered.value || this.renewals.value !== opened)
    void ReaderParagraphCommentSheet.show(session, { closeWhen, ...options })
  }

  /** For selected words: the paragraph that they belong to, which may have no comments yet. */
  badgeOf(selection: ReaderTextSelection): Pick<ReaderParagraphCommentBadge, 'paragraphId'> | null {
    const index = ReaderTextSelection.singleParagraphIndex(selection)
    const { map } = this.core.pages.find(selection.chapterId) ?? {}
    const slice = index === null ? null : map?.textSliceAt(index)
    return (slice && map?.uiSliceForProtocol(slice.protocol.index)?.paragraph) ?? null
  }

  sessionOf(paragraphId: string): ReaderParagraphCommentSession | null {
    for (const { item: chapter } of this.core.pages.chapters.peek()) {
      const paragraph = chapter.paragraphs.find((other) => other.paragraphId === paragraphId)
      if (!paragraph) continue
      return this.store.ofParagraph({
        workId: this.core.bookId,
        chapterId: chapter.chapterId,
        paragraphId,
        paragraphIndex: paragraph.paragraphIndex,
        paragraphBody: paragraph.body,
        knownCount: this.store.countOf(paragraphId, paragraph.commentCount),
        sourceVersion: this.renewals.peek(),
      })
    }
    return null
  }

  bookReviews(): ReviewsInSheet {
    this.reviews?.session.load()
    this.reviews ??= reviewWriting(
      new ReaderWorkReviewSession(this.owner, this.core.bookId, this.circle.reviews),
      undefined,
      computed(() => !this.isOffered.value),
    )
    return this.reviews
  }

  /** The words that were commented on have changed since this device got them. */
  private async renewText(unitId: string): Promise<void> {
    const { pages } = this.core
    const former = pages.find(unitId)
    await this.source.renew(unitId)
    if (pages.find(unitId) === former) return
    this.renewals.value++
    VarnelToast.show(textNow(PersonalLibraryText).reselectParagraph)
  }

  /** Somebody has deleted the comment that the reader wants to answer. What they had begun stays in sight. */
  private readonly meetGone = () => {
    if (this.core.isClosed || this.core.isLost.peek()) return
    VarnelToast.show(textNow(PersonalLibraryText).commentUnavailable)
    const { opened } = this
    const replies = opened?.replies.peek()
    if (opened && replies) takeTextAlong(replies.draft, opened.draft)
    for (const session of [opened, this.reviews?.session]) {
      session?.closeReplies()
      session?.load()
    }
  }

  /** Puts in the numbers of comments, which take room among the words. */
  private readonly present = (chapter: OwnChapter): OwnChapter => {
    const counts = this.isOffered.peek() ? this.counts.get(chapter.chapterId) : null
    const paragraphs = counts ? chapter.map.uiParagraphsWithCommentCounts(counts) : chapter.map.uiParagraphs
    return paragraphs === chapter.paragraphs ? chapter : { ...chapter, paragraphs }
  }

  private readonly showAll = () => {
    for (const { item } of this.core.pages.chapters.peek()) if (this.present(item) !== item) this.core.replace(item)
    this.countAll()
  }

  private readonly countAll = () => {
    const chapters = this.core.pages.chapters.peek()
    // None are open while the book opens anew, most often at the same place.
    if (chapters.length > 0) this.store.retain(new Set(chapters.map(({ chapterId }) => chapterId)))
    if (!this.isOffered.peek()) return
    for (const { chapterId } of this.core.pages.chapters.peek())
      if (!this.counted.has(chapterId)) void this.count(chapterId)
  }

  /** After a failure the next visit tries again. */
  private async count(unitId: string): Promise<void> {
    const { api, bookId, run } = this.circle
    this.counted.add(unitId)
    try {
      const { paragraphs } = await run(() => api.commentCounts(bookId, unitId).ask())
      this.counts.set(unitId, paragraphs)
      const chapter = this.core.pages.find(unitId)
      if (chapter && this.present(chapter) !== chapter) this.core.replace(chapter)
    } catch (thrown) {
      developerLog('OwnComments', 'nobody knows how much is said of a unit', asFailure(thrown))
      this.counted.delete(unitId)
    }
  }

  private readonly showCount = ({ chapterId, paragraphId }: ReaderParagraphCommentTarget, count: number) => {
    const chapter = this.core.pages.find(chapterId)
    const index = storedIndexOf(chapter, paragraphId)
    if (!chapter || index === null) return
    this.counts.set(chapterId, new Map(this.counts.get(chapterId)).set(index, count))
    this.core.replace(chapter)
  }
}

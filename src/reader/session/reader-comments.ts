import { computed } from '@preact/signals'
import type { ReaderParagraphCommentBadge } from '../../api/reader/chapter/chapter-paragraph'
import { type ReaderChapterResponse, serverChapterOf } from '../../api/reader/chapter/chapter-response'
import { readerChapterApi } from '../../api/reader/reader-chapter-api'
import { reviewWriting } from '../../common/comments/book-rate-sheet'
import type { ReaderParagraphCommentTarget } from '../../common/comments/chapter-comment-source'
import { ReaderChapterCommentStore } from '../../common/comments/reader-chapter-comment-store'
import type { ReaderParagraphCommentSession } from '../../common/comments/reader-paragraph-comment-session'
import { ReaderParagraphCommentSheet, type ReviewsInSheet } from '../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../common/comments/reader-work-review-session'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { find } from '../../core/registry'
import type { PageController } from '../../navigation/page-controller'
import { ReaderTextSelection } from '../engine/selection/text-selection'
import { resolveReaderBookmark } from './bookmark-spot'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'
import { readerParagraphAt } from './reader-place'

type Chapter = ReaderChapterResponse

/** What readers say of the open chapters: behind a paragraph, below the last words, and in a sheet over the text. */
export class ReaderComments {
  private readonly store: ReaderChapterCommentStore
  private reviews: ReviewsInSheet | null = null
  /** The chapter whose comments the reader came for. */
  private awaited: string | null

  constructor(
    private readonly core: ReaderCore,
    private readonly owner: PageController,
    private readonly route: ReaderRouteArgs,
  ) {
    this.store = new ReaderChapterCommentStore(owner, {
      onForgetChapter: find(readerChapterApi).forgetChapter,
      onChapterStale: (chapterId) => void core.refresh.chapter(chapterId),
      onCounted: this.showCount,
    })
    const { showComments, chapterId = null } = route.options
    this.awaited = showComments ? chapterId : null
    core.watch(
      () => core.pages.chapters.value,
      // None are open while the work opens anew, most often at the same place.
      (chapters) => chapters.length > 0 && this.store.retain(new Set(chapters.map(({ chapterId }) => chapterId))),
    )
    core.watch(() => core.pages.position.value?.chapterId ?? null, this.openAwaited)
  }

  /** The comments on a whole chapter. They are asked for when its end comes near. */
  ofChapter = (chapter: Chapter): ReaderParagraphCommentSession =>
    this.store.of({ ...chapter, workId: chapter.workId || this.core.workId })

  /** With the reviews of the work beside them. Without a chapter it is the one in view. */
  openChapter = (chapter = this.core.chapter.peek(), { focusInput = false } = {}): void => {
    if (!chapter) return
    const { chapterId } = chapter
    const { chapters } = this.core.pages
    const isGone = () => chapters.value.length > 0 && !chapters.value.some((slice) => slice.chapterId === chapterId)
    void ReaderParagraphCommentSheet.show(this.ofChapter(chapter), {
      reviews: this.workReviews(),
      focusInput,
      closeWhen: computed(isGone),
    })
  }

  openParagraph = ({ paragraphId, paragraphIndex, commentCount }: ReaderParagraphCommentBadge): void => {
    const chapters = this.core.pages.chapters.peek().map(({ item }) => item)
    for (const { chapterId, workId, sourceVersion, paragraphs } of chapters) {
      const paragraph = paragraphs.find((other) => other.paragraphId === paragraphId)
      if (!paragraph) continue
      const comments = this.store.ofParagraph({
        workId: workId || this.core.workId,
        chapterId,
        paragraphId,
        paragraphIndex,
        paragraphBody: paragraph.body,
        knownCount: this.store.countOf(paragraphId, commentCount),
        sourceVersion,
      })
      return void ReaderParagraphCommentSheet.show(comments)
    }
  }

  /** For selected words: the paragraph that they belong to, which may have no comments yet. */
  badgeOf(selection: ReaderTextSelection): ReaderParagraphCommentBadge | null {
    const index = ReaderTextSelection.singleParagraphIndex(selection)
    const chapter = this.core.pages.find(selection.chapterId)
    const paragraph = chapter && index !== null ? readerParagraphAt(chapter, index) : null
    if (!paragraph?.paragraphId) return null
    const { paragraphId, paragraphIndex, commentCount } = paragraph
    return { paragraphId, paragraphIndex, commentCount }
  }

  /** The text is laid out again, since a bubble takes room among the words. */
  private readonly showCount = ({ chapterId, paragraphId }: ReaderParagraphCommentTarget, commentCount: number) => {
    const shown = this.core.pages.find(chapterId)
    if (!shown) return
    // Wordings that the reader chose are laid over the server's text anew: a count set on them would be lost.
    const chapter = serverChapterOf(shown)
    const paragraphs = chapter.paragraphs.map((paragraph) =>
      paragraph.paragraphId === paragraphId ? { ...paragraph, commentCount } : paragraph,
    )
    this.core.replace({ ...chapter, paragraphs })
  }

  private readonly openAwaited = (chapterId: string | null) => {
    const chapter = this.core.chapter.peek()
    if (chapterId === null || chapterId !== this.awaited || isTrialChapter(chapter)) return
    this.awaited = null
    const { bookmarkPosition } = this.route.options
    const place = chapter && bookmarkPosition && resolveReaderBookmark(chapter, bookmarkPosition)
    const paragraph = place && readerParagraphAt(chapter, place.paragraphIndex)
    if (paragraph?.paragraphId) this.openParagraph(paragraph)
    else this.openChapter()
  }

  private workReviews(): ReviewsInSheet {
    this.reviews?.session.load()
    this.reviews ??= reviewWriting(new ReaderWorkReviewSession(this.owner, this.core.workId))
    return this.reviews
  }
}

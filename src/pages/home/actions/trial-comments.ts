import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import { readerChapterApi } from '../../../api/reader/reader-chapter-api'
import { ReaderChapterCommentStore } from '../../../common/comments/reader-chapter-comment-store'
import { ReaderParagraphCommentSheet } from '../../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../../common/comments/reader-work-review-session'
import { reviewWriting } from '../../../common/works/book-rate-sheet'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import type { HomeTrial } from '../trial/home-trial'

/** What readers say of the openings on the cards. Fetched when somebody first wants to know. */
export class TrialComments {
  private readonly store: ReaderChapterCommentStore

  constructor(private readonly owner: PageController) {
    const onForgetChapter = find(readerChapterApi).forgetChapter
    this.store = new ReaderChapterCommentStore(owner, { onForgetChapter })
  }

  /** The reviews of the work, beside the comments on the chapter in view. */
  async openChapter({ pages, work }: HomeTrial): Promise<void> {
    const chapter = pages.chapter.peek()
    if (!chapter) return
    const life = new PageController()
    this.owner.onClose(() => life.close())
    const reviews = reviewWriting(new ReaderWorkReviewSession(life, work.workId))
    const comments = this.store.of({ ...chapter, workId: chapter.workId || work.workId })
    await ReaderParagraphCommentSheet.show(comments, { reviews, startsWithReviews: true })
    life.close()
  }

  /** The bubble comes and goes with the first comment and the last, and the reader stays at their words. */
  async openParagraph(trial: HomeTrial, chapterId: string, badge: ReaderParagraphCommentBadge): Promise<void> {
    const { paragraphId, paragraphIndex } = badge
    const chapter = trial.chapterAt(chapterId)
    const paragraph = chapter?.paragraphs.find((other) => other.paragraphId === paragraphId)
    if (!chapter || !paragraph) return
    const { sourceVersion } = chapter
    const knownCount = this.store.countOf(paragraphId, paragraph.commentCount)
    const workId = chapter.workId || trial.work.workId
    const paragraphBody = trial
      .receivedChapter(chapterId)
      ?.paragraphs.find((other) => other.paragraphId === paragraphId)?.body
    await ReaderParagraphCommentSheet.show(
      this.store.ofParagraph({
        workId,
        chapterId,
        paragraphId,
        paragraphIndex,
        paragraphBody: paragraphBody ?? paragraph.body,
        knownCount,
        sourceVersion,
      }),
    )
    const commentCount = this.store.countOf(paragraphId, knownCount)
    if (commentCount !== paragraph.commentCount) trial.setCommentCount(chapterId, paragraphId, commentCount)
  }
}

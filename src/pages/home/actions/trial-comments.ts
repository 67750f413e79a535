import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import { readerChapterApi } from '../../../api/reader/reader-chapter-api'
import { reviewWriting } from '../../../common/comments/book-rate-sheet'
import { ReaderChapterCommentStore } from '../../../common/comments/reader-chapter-comment-store'
import { ReaderParagraphCommentSheet } from '../../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../../common/comments/reader-work-review-session'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from '../trial/home-trial'

/** What readers say of the openings on the cards. Fetched when somebody first wants to know. */
export class TrialComments {
  private readonly store: ReaderChapterCommentStore

  constructor(home: HomeController) {
    const { trials } = home
    this.store = new ReaderChapterCommentStore(home, {
      onForgetChapter: find(readerChapterApi).forgetChapter,
      onChapterStale: (chapterId) => void trials.holding(chapterId)?.recheck(),
      // The bubble comes and goes with the first comment and the last, and the reader stays at their words.
      onCounted: ({ chapterId, paragraphId }, count) =>
        trials.holding(chapterId)?.setCommentCount(chapterId, paragraphId, count),
    })
  }

  /** The reviews of the work, beside the comments on the chapter in view. */
  async openChapter({ pages, work }: HomeTrial): Promise<void> {
    const chapter = pages.chapter.peek()
    if (!chapter) return
    const life = new PageController()
    const reviews = reviewWriting(new ReaderWorkReviewSession(life, work.workId))
    const comments = this.store.of({ ...chapter, workId: chapter.workId || work.workId })
    // The cards live as long as the app: what was read here before may be of yesterday, or in another language.
    if (!comments.comments.isLoading.peek()) comments.load()
    await ReaderParagraphCommentSheet.show(comments, { reviews, startsWithReviews: true })
    life.close()
  }

  async openParagraph(trial: HomeTrial, chapterId: string, badge: ReaderParagraphCommentBadge): Promise<void> {
    const { paragraphId, paragraphIndex } = badge
    const ofThis = (other: { readonly paragraphId: string }) => other.paragraphId === paragraphId
    const chapter = trial.chapterAt(chapterId)
    const paragraph = chapter?.paragraphs.find(ofThis)
    if (!chapter || !paragraph) return
    const received = trial.receivedChapter(chapterId)?.paragraphs.find(ofThis)
    await ReaderParagraphCommentSheet.show(
      this.store.ofParagraph({
        workId: chapter.workId || trial.work.workId,
        chapterId,
        paragraphId,
        paragraphIndex,
        paragraphBody: (received ?? paragraph).body,
        knownCount: this.store.countOf(paragraphId, paragraph.commentCount),
        sourceVersion: chapter.sourceVersion,
      }),
    )
  }
}

import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/comment-badge'
import type { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { hasAccountSession, promptSignIn } from '../../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../../common/route-arguments/auth-login-redirect'
import { shareWork } from '../../../common/share'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { BookDetailPresenter } from '../../../common/works/book-detail-presenter'
import { find } from '../../../core/registry'
import { destination } from '../../../navigation/route'
import type { FeedBooklistItem, FeedWorkItem } from '../feed/feed-item'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from '../trial/home-trial'
import { Dismissing } from './dismissing'
import { openMoreMenu } from './more-menu'
import type { TrialComments } from './trial-comments'

/** What readers do with the things in the feed, beside reading them. */
export class HomeActions {
  private readonly shelf = find(bookshelfSession)
  readonly dismissing: Dismissing
  private knownComments: TrialComments | null = null

  constructor(private readonly home: HomeController) {
    this.dismissing = new Dismissing(home, [home.feed])
  }

  readonly openDetail = (item: FeedWorkItem): void => {
    this.home.reportClick(item)
    void BookDetailPresenter.openSheet(item.feedWork.work.workId)
  }

  /** A guest who signs in for it finds the work saved, and reads on in it. */
  readonly toggleBookshelf = (trial: HomeTrial): void => {
    const { workId, inBookshelf } = trial.work
    if (hasAccountSession()) return void this.shelf.toggle(workId, inBookshelf)
    const onSignedIn = () => void this.shelf.addAfterSignIn(workId)
    const reader = destination('/reader', trial.wayOn({ orChapterInView: true }))
    void promptSignIn('bookshelf', new AuthLoginRedirect(reader, { onSignedIn }))
  }

  readonly share = (work: ReaderWorkCardResponse): void => void shareWork(work)

  readonly openMore = (item: FeedWorkItem | FeedBooklistItem): void => void openMoreMenu(item, this.dismissing)

  readonly openChapterComments = async (trial: HomeTrial): Promise<void> => (await this.comments()).openChapter(trial)

  readonly openParagraphComments = async (
    trial: HomeTrial,
    chapterId: string,
    badge: ReaderParagraphCommentBadge,
  ): Promise<void> => (await this.comments()).openParagraph(trial, chapterId, badge)

  private async comments(): Promise<TrialComments> {
    const file = await import('./trial-comments')
    this.knownComments ??= new file.TrialComments(this.home)
    return this.knownComments
  }
}

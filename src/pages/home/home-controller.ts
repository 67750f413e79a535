import { signal } from '@preact/signals'
import type { ReaderParagraphCommentBadge } from '../../api/reader/chapter/comment-badge'
import type { ReaderWorkCardResponse } from '../../api/works/reader-work'
import { hasAccountSession, openSignIn, promptSignIn } from '../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { shareWork } from '../../common/share'
import { bookshelfSession } from '../../common/shelf/bookshelf-session'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { readerEventReporter } from '../../common/works/reader-event-reporter'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { destination } from '../../navigation/route'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { Dismissing } from './feed/dismissing'
import type { FeedBooklistItem, FeedWorkItem } from './feed/feed-item'
import { HomeFeed } from './feed/home-feed'
import { openMoreMenu } from './feed/more-menu'
import type { HomeTrial } from './trial/home-trial'
import { HomeTrials } from './trial/home-trials'
import type { TrialComments } from './trial/trial-comments'

export type HomeMode = 'immersive' | 'glance'

/** So long away, in milliseconds, and the opening in view is asked for again; then everything. */
const longPause = 15 * 60 * 1000
const longestPause = 30 * 60 * 1000

/** The first tab: openings of works to read at once, or the same kinds of things at a glance. */
export class HomeController extends PageController {
  private readonly shelf = find(bookshelfSession)
  private readonly reporter = find(readerEventReporter)
  readonly mode = signal<HomeMode>('immersive')
  readonly feed = new HomeFeed(this, this.latest())
  readonly dismissing = new Dismissing(this, [this.feed])
  readonly trials = new HomeTrials(this, this.feed, () => this.dismissing.offer.peek()?.key)
  private leftAt: number | null = null
  private knownComments: TrialComments | null = null

  constructor() {
    super()
    const paused = () => {
      this.leftAt ??= Date.now()
    }
    this.onClose(listenToLifecycle({ paused, resumed: this.resume }))
    this.latest().onAccountChange(() => {
      this.dismissing.withdraw()
      void this.dismissing.replay()
    })
    void this.dismissing.replay()
  }

  /** For a reader who pulls the first card down. */
  readonly refresh = async (): Promise<void> => {
    void this.dismissing.replay()
    if (await this.feed.refresh()) this.dismissing.withdraw()
  }

  readonly openDetail = ({ feedWork, attribution }: FeedWorkItem): void => {
    void this.reporter.reportClick(attribution)
    void BookDetailPresenter.openSheet(feedWork.work.workId)
  }

  readonly reportSeen = ({ attribution }: FeedWorkItem): void => void this.reporter.reportSeen(attribution)

  /** From the end of an opening on in the whole work. */
  readonly continueReading = (item: FeedWorkItem, trial: HomeTrial): void => {
    void this.reporter.reportClick(item.attribution)
    this.openReader(this.readerArgsOf(trial))
  }

  /** A guest signs in first, and finds themselves in the reader. */
  readonly openReader = (args: ReaderRouteArgs): void => {
    if (hasAccountSession()) void navigator.push('/reader', args)
    else openSignIn(new AuthLoginRedirect(destination('/reader', args)))
  }

  /** A guest who signs in for it finds the work saved, and reads on in it. */
  readonly toggleBookshelf = (trial: HomeTrial): void => {
    const { workId, inBookshelf } = trial.work
    if (hasAccountSession()) return void this.shelf.toggle(workId, inBookshelf)
    const onSignedIn = () => void this.shelf.addAfterSignIn(workId)
    const reader = destination('/reader', this.readerArgsOf(trial))
    void promptSignIn('bookshelf', new AuthLoginRedirect(reader, { onSignedIn }))
  }

  readonly openChapterComments = async (trial: HomeTrial): Promise<void> => (await this.comments()).openChapter(trial)

  readonly openParagraphComments = async (
    trial: HomeTrial,
    chapterId: string,
    badge: ReaderParagraphCommentBadge,
  ): Promise<void> => (await this.comments()).openParagraph(trial, chapterId, badge)

  readonly openMore = (item: FeedWorkItem | FeedBooklistItem): void => void openMoreMenu(item, this.dismissing)

  readonly share = (work: ReaderWorkCardResponse): void => void shareWork(work)

  private async comments(): Promise<TrialComments> {
    const file = await import('./trial/trial-comments')
    this.knownComments ??= new file.TrialComments(this)
    return this.knownComments
  }

  private readerArgsOf({ work, nextAnchor, pages }: HomeTrial): ReaderRouteArgs {
    if (nextAnchor) return new ReaderRouteArgs(work.workId, { nextAnchor })
    return new ReaderRouteArgs(work.workId, { chapterId: pages.chapter.peek()?.chapterId })
  }

  private readonly resume = (): void => {
    const away = Date.now() - (this.leftAt ?? Date.now())
    this.leftAt = null
    if (away >= longestPause) void this.feed.reload()
    else if (away >= longPause) void this.trials.current?.recheck()
  }
}

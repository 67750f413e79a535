import { signal } from '@preact/signals'
import type { ReaderWorkCardResponse } from '../../api/works/reader-work'
import { hasAccountSession, openSignIn } from '../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { destination } from '../../navigation/route'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { HomeFeed } from './feed/home-feed'
import type { HomeTrial } from './trial/home-trial'
import { HomeTrials } from './trial/home-trials'

export type HomeMode = 'immersive' | 'glance'

/** So long away, in milliseconds, and the opening in view is asked for again; then everything. */
const longPause = 15 * 60 * 1000
const longestPause = 30 * 60 * 1000

/** The first tab: openings of works to read at once, or the same kinds of things at a glance. */
export class HomeController extends PageController {
  readonly mode = signal<HomeMode>('immersive')
  readonly feed = new HomeFeed(this, this.latest())
  readonly trials = new HomeTrials(this, this.feed)
  private leftAt: number | null = null

  constructor() {
    super()
    const paused = () => {
      this.leftAt ??= Date.now()
    }
    this.onClose(listenToLifecycle({ paused, resumed: this.resume }))
  }

  readonly continueReading = (trial: HomeTrial): void => {
    const nextAnchor = trial.nextAnchor ?? undefined
    this.openReader(new ReaderRouteArgs(trial.work.workId, { nextAnchor }))
  }

  readonly openDetail = ({ workId }: ReaderWorkCardResponse): void => void BookDetailPresenter.openSheet(workId)

  readonly openWorkMenu = (_work: ReaderWorkCardResponse): void => {}

  /** A guest signs in first, and finds themselves in the reader. */
  openReader(args: ReaderRouteArgs): void {
    if (hasAccountSession()) void navigator.push('/reader', args)
    else openSignIn(new AuthLoginRedirect(destination('/reader', args)))
  }

  private readonly resume = (): void => {
    const away = Date.now() - (this.leftAt ?? Date.now())
    this.leftAt = null
    if (away >= longestPause) void this.feed.reload()
    else if (away >= longPause) void this.trials.current?.recheck()
  }
}

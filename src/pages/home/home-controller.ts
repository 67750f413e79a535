import { type ReadonlySignal, signal } from '@preact/signals'
import { hasFirstWords } from '../../common/application-tab'
import { hasAccountSession, openSignIn } from '../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { readerEventReporter } from '../../common/works/reader-event-reporter'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { destination } from '../../navigation/route'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { regainLostPart } from '../../platform/newer-version'
import { i18nService } from '../../text/i18n-service'
import type { HomeActions } from './actions/home-actions'
import type { FeedWorkItem } from './feed/feed-item'
import { HomeFeed } from './feed/home-feed'
import type { HomeTrial } from './trial/home-trial'
import { HomeTrials } from './trial/home-trials'

export type HomeMode = 'immersive' | 'glance'

/** All of the tab that isn't the opening of a work. */
interface Tools {
  readonly actions: HomeActions
  readonly parts: typeof import('./actions/home-tools')
}

/** So long away, in milliseconds, and the opening in view is asked for again; then everything. */
const longPause = 15 * 60 * 1000
const longestPause = 30 * 60 * 1000

/** The first tab: openings of works to read at once, or the same kinds of things at a glance. */
export class HomeController extends PageController {
  private readonly reporter = find(readerEventReporter)
  readonly mode = signal<HomeMode>('immersive')
  readonly feed = new HomeFeed(this, this.latest())
  readonly trials = new HomeTrials(this, this.feed, {
    heldKey: () => this.tools.peek()?.actions.dismissing.offer.peek()?.key,
    onRead: () =>
      void this.bringTools().then(() => {
        hasFirstWords.value = true
      }),
  })
  private readonly knownTools = signal<Tools | null>(null)
  private leftAt: number | null = null

  constructor() {
    super()
    const paused = () => {
      this.leftAt ??= Date.now()
    }
    this.onClose(listenToLifecycle({ paused, resumed: this.resume }))
    const { localeRevision, contentLocaleRevision } = find(i18nService)
    this.watch(() => `${localeRevision.value} ${contentLocaleRevision.value}`, this.startAnew)
  }

  /** A start may lead elsewhere. The tab is then built piece by piece, beneath a page that is being read. */
  readonly isInFront = (): boolean => (navigator.topPage.peek()?.name ?? '/') === '/'

  /** What floats over the feed, and what it does. Comes after the first words: nobody needs it before. */
  get tools(): ReadonlySignal<Tools | null> {
    return this.knownTools
  }

  readonly bringTools = async (): Promise<HomeActions> => {
    const parts = await import('./actions/home-tools')
    this.knownTools.value ??= { actions: parts.makeActions(this, this.latest()), parts }
    return this.knownTools.value.actions
  }

  /** Does something of which the code may still be on its way, or lost there. */
  readonly act = (what: (actions: HomeActions) => unknown): void =>
    void this.bringTools().then(what, async (lost) => {
      await regainLostPart()
      throw lost
    })

  /** For a reader who pulls the first card down. False when nothing newer could be had. */
  readonly refresh = async (): Promise<boolean> => {
    const actions = this.tools.peek()?.actions
    void actions?.dismissing.replay()
    if (!(await this.feed.refresh())) return false
    this.trials.current?.rewind()
    actions?.dismissing.withdraw()
    actions?.discussions.reset()
    return true
  }

  readonly reportSeen = ({ attribution }: FeedWorkItem): void => void this.reporter.reportSeen(attribution)
  readonly reportClick = ({ attribution }: FeedWorkItem): void => void this.reporter.reportClick(attribution)

  /** From the end of an opening on in the whole work. */
  readonly continueReading = (item: FeedWorkItem, trial: HomeTrial): void => {
    this.reportClick(item)
    this.openReader(trial.wayOn())
  }

  /** A guest signs in first, and finds themselves in the reader. */
  readonly openReader = (args: ReaderRouteArgs): void => {
    if (hasAccountSession()) void navigator.push('/reader', args)
    else openSignIn(new AuthLoginRedirect(destination('/reader', args)))
  }

  /**
   * In another language other works are of interest, and these have another text. Signing in may bring one: the card in view
   * stays, since the reader was about to go on with it.
   */
  private readonly startAnew = (): void => {
    this.trials.startAnew()
    void this.feed.changeLanguage()
    this.tools.peek()?.actions.startAnew()
  }

  private readonly resume = (): void => {
    const away = Date.now() - (this.leftAt ?? Date.now())
    this.leftAt = null
    if (away >= longestPause) void this.beginAnew()
    else if (away >= longPause) void this.trials.current?.recheck()
  }

  /** Whoever goes on reading before the answer is there isn't torn from their card. */
  private async beginAnew(): Promise<void> {
    const placeOf = () => `${this.feed.current.peek()?.key} ${this.trials.current?.pages.pager.index.peek()}`
    const place = placeOf()
    void this.tools.peek()?.actions.dismissing.replay()
    await this.feed.reload(() => placeOf() !== place)
    await this.trials.follow()
  }
}

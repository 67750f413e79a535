import { signal } from '@preact/signals'
import type { LatestOwner } from '../../../core/latest'
import { Latest } from '../../../core/latest'
import { onChange, until } from '../../../core/on-change'
import type { PageController } from '../../../navigation/page-controller'
import { within } from '../../../platform/within'
import type { FeedItem, FeedWorkItem } from '../feed/feed-item'
import type { HomeFeed } from '../feed/home-feed'
import type { TextRoom } from './header-room'
import { HomeTrial } from './home-trial'

/** The cards whose openings are fetched before the reader comes to them, nearest first, counted from the one in view. */
const ahead = [1, -1, 2]
/** How long they wait for the one in view, in milliseconds. */
const patience = 3000
/** Openings further away are let go. */
const reach = 3

interface HomeTrialsOptions {
  /** An opening that a reader has hidden, and may want back as it was. */
  readonly heldKey: () => string | undefined
  /** There are words in view, and time for other things. Told with each card: what failed at the first may work now. */
  readonly onRead: () => void
}

/** The openings around the reader: there when they are swiped to, and gone when they are far behind. */
export class HomeTrials {
  private readonly open = new Map<string, HomeTrial>()
  private serial = 0
  /** Whether there is time for the cards that the reader may swipe to. */
  readonly mayGoAhead = signal(false)
  /** What each card has for its text, as far as one has been drawn. */
  textRoom: TextRoom | null = null
  constructor(
    private readonly owner: PageController & LatestOwner,
    private readonly feed: HomeFeed,
    private readonly options: HomeTrialsOptions,
  ) {
    const around = () => [0, ...ahead, reach].map((step) => feed.itemAt(feed.pager.index.value + step)?.key).join()
    owner.onClose(onChange(around, () => void this.follow()))
    owner.onClose(onChange(() => feed.list.items.value, this.describe))
    owner.onClose(() => this.clear())
    new Latest(owner).onAccountChange((wasGuest) => {
      // What a guest may read, every account may.
      if (!wasGuest) for (const trial of this.open.values()) trial.forget()
      void this.recheck()
    })
  }

  /** All texts have to be asked for again. The one in view stays until its successor is there. */
  startAnew(): void {
    const { current } = this
    for (const trial of this.open.values()) if (trial !== current) trial.forget()
    void this.recheck()
  }

  get current(): HomeTrial | null {
    const item = this.feed.current.peek()
    return item?.kind === 'work' ? this.of(item) : null
  }

  of({ key, feedWork }: FeedWorkItem): HomeTrial {
    const known = this.open.get(key)
    if (known) return known
    const rest = () => this.feed.pager.settled()
    const isInView = () => this.feed.current.peek()?.key === key
    const trial = new HomeTrial(feedWork.work, { loads: new Latest(this.owner), rest, isInView })
    // All cards are alike: this text needn't wait until its own one is drawn.
    const metrics = [...this.open.values()].findLast((other) => other.metrics)?.metrics
    if (metrics) trial.layOutFor(metrics)
    this.open.set(key, trial)
    return trial
  }

  holding = (chapterId: string): HomeTrial | undefined =>
    [...this.open.values()].find((trial) => trial.chapterAt(chapterId))

  /** Loads what is in view, and then what the reader may swipe to. */
  follow = async (): Promise<void> => {
    const serial = ++this.serial
    const isWanted = () => serial === this.serial && !this.owner.isClosed
    await this.feed.pager.settled()
    if (!isWanted()) return
    this.tidy()
    const { current } = this
    void current?.ensure()
    await within(
      patience,
      until(() => current?.isShown.value ?? true),
    )
    if (!isWanted()) return
    this.goAhead()
    this.fetchAhead()
    this.measureAhead()
  }

  /** The first words have the device to themselves, unless somebody wants to swipe on before they are there. */
  readonly goAhead = (): void => {
    this.mayGoAhead.value = true
    this.options.onRead()
  }

  private async recheck(): Promise<void> {
    await this.current?.recheck()
    if (!this.owner.isClosed) this.fetchAhead()
  }

  private fetchAhead(): void {
    const index = this.feed.pager.index.peek()
    for (const step of ahead) {
      const item = this.feed.itemAt(index + step)
      if (item?.kind === 'work') void this.of(item).ensure('chapter prefetch')
    }
  }

  /** The card behind those that are drawn: when its turn comes, it has nothing left to measure. */
  private measureAhead(): void {
    const item = this.feed.itemAt(this.feed.pager.index.peek() + reach)
    if (item?.kind !== 'work' || !this.textRoom || this.open.has(item.key)) return
    this.of(item).header.prepare(this.textRoom)
  }

  /** A newer answer may tell other things of the same works, or in another language. */
  private readonly describe = (items: readonly FeedItem[]): void => {
    for (const item of items) if (item.kind === 'work') this.open.get(item.key)?.describe(item.feedWork.work)
  }

  private clear(): void {
    for (const trial of this.open.values()) trial.close()
    this.open.clear()
  }

  private tidy(): void {
    const index = this.feed.pager.index.peek()
    const near = this.feed.list.items.peek().slice(Math.max(0, index - reach), index + reach + 1)
    const inView: FeedItem | null = this.feed.current.peek()
    for (const [key, trial] of this.open) {
      if (key === inView?.key || key === this.options.heldKey()) continue
      if (near.some((item) => item.key === key)) trial.rewind()
      else {
        trial.close()
        this.open.delete(key)
      }
    }
  }
}

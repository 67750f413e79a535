import { inSpareFrame } from '../../../platform/spare-frames'
import type { ReaderPager } from './reader-pager'

/**
 * Letters that arrive make the browser lay out and paint every text anew, all of them in one frame, and a page that goes out
 * of view gets new styles throughout. The pages out of view sleep meanwhile, and catch up afterwards, each in a frame of its
 * own.
 */
export class SleepingPages {
  private callOff = () => {}

  constructor(
    /** Its children are the pages, each with its place. */
    private readonly strip: HTMLElement,
    private readonly pager: ReaderPager,
  ) {
    document.fonts.addEventListener('loading', this.sleep)
    document.fonts.addEventListener('loadingdone', this.wakeNext)
  }

  /** Told in each frame in which pages move: none may be seen asleep. */
  readonly wakeSeen = (): void => {
    for (const page of this.asleep) if (this.isSeen(page)) page.style.contentVisibility = ''
  }

  /** For a page that has just gone out of view. */
  readonly leave = (page: HTMLElement): void => {
    if (this.pager.isMoving.peek()) return
    page.style.contentVisibility = 'hidden'
    this.wakeNext()
  }

  close(): void {
    this.callOff()
    document.fonts.removeEventListener('loading', this.sleep)
    document.fonts.removeEventListener('loadingdone', this.wakeNext)
  }

  private get pages(): readonly HTMLElement[] {
    return [...this.strip.children] as HTMLElement[]
  }

  private get asleep(): readonly HTMLElement[] {
    return this.pages.filter((page) => page.style.contentVisibility === 'hidden')
  }

  private indexOf = (page: HTMLElement): number => this.pager.indexAt(Number(page.dataset.place))

  /** How many pages it is from what is seen to the start of a page. */
  private wayTo = (page: HTMLElement): number => this.indexOf(page) - this.pager.seenIndex

  /** Also before its first frame a turn shows the page that it leads to. */
  private isSeen = (page: HTMLElement): boolean =>
    Math.abs(this.wayTo(page)) < 1 || this.indexOf(page) === this.pager.index.peek()

  private readonly sleep = (): void => {
    this.callOff()
    for (const page of this.pages) if (!this.isSeen(page)) page.style.contentVisibility = 'hidden'
  }

  /** First the one behind what is seen, then the one before it, and so on. */
  private readonly wakeNext = (): void => {
    this.callOff()
    const away = (page: HTMLElement) => Math.abs(this.wayTo(page) - 0.1)
    const [next] = [...this.asleep].sort((a, b) => away(a) - away(b))
    if (!next) return
    this.callOff = inSpareFrame(() => {
      next.style.contentVisibility = ''
      this.wakeNext()
    })
  }
}

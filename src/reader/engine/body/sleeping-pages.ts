import { inSpareFrame } from '../../../platform/spare-frames'

/**
 * Letters that arrive make the browser lay out and paint every text anew, all of them in one frame, and a page that goes out
 * of view gets new styles throughout. The pages out of view sleep meanwhile, and catch up afterwards, each in a frame of its
 * own.
 */
export class SleepingPages {
  private callOff = () => {}

  constructor(
    /** Its children are the pages. Those out of view are inert. */
    private readonly strip: HTMLElement,
    private readonly isMoving: () => boolean,
  ) {
    document.fonts.addEventListener('loading', this.sleep)
    document.fonts.addEventListener('loadingdone', this.wakeNext)
  }

  /** At once for the neighbours, which are about to be seen. */
  readonly wake = (): void => {
    const inView = this.pages.findIndex((page) => !page.inert)
    for (const page of this.pages.slice(Math.max(0, inView - 1), inView + 2)) page.style.contentVisibility = ''
    this.wakeNext()
  }

  /** For a page that has just gone out of view. */
  readonly leave = (page: HTMLElement): void => {
    if (this.isMoving()) return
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

  private readonly sleep = (): void => {
    this.callOff()
    if (this.isMoving()) return
    for (const page of this.pages) if (page.inert) page.style.contentVisibility = 'hidden'
  }

  private readonly wakeNext = (): void => {
    this.callOff()
    const inView = this.pages.findIndex((page) => !page.inert)
    const away = (page: HTMLElement) => Math.abs(this.pages.indexOf(page) - inView - 0.1)
    const asleep = this.pages.filter((page) => page.style.contentVisibility === 'hidden')
    const [next] = asleep.sort((a, b) => away(a) - away(b))
    if (!next) return
    this.callOff = inSpareFrame(() => {
      next.style.contentVisibility = ''
      this.wakeNext()
    })
  }
}

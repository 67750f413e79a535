import { reducedMotion } from '../../../platform/motion-preference'
import { claimFrames } from '../../../platform/spare-frames'
import { type Settling, settling } from './settling'

const frameTime = 1000 / 60

/** The pages, side by side on one element that is moved as a whole. Places count in pages. */
export class PageStrip {
  private run: { readonly animation: Animation; readonly way: Settling } | null = null

  constructor(
    private readonly element: HTMLElement,
    /** The `transform` that brings a place into view. */
    private readonly showing: (place: number) => string,
    private heldPlace: number,
  ) {
    element.style.transform = showing(heldPlace)
  }

  /** What is in view; between two whole numbers while pages move. */
  get place(): number {
    return this.run ? this.run.way.placeAt(this.seconds) : this.heldPlace
  }

  hold(place: number) {
    this.run?.animation.cancel()
    this.run = null
    this.heldPlace = place
    this.element.style.transform = this.showing(place)
  }

  /** Goes on to a place, from where the pages are and as fast as they are. Resolves to false when something else took over. */
  async settle(place: number, speed = this.run?.way.speedAt(this.seconds) ?? 0): Promise<boolean> {
    const way = settling(this.place, place, speed)
    this.hold(place)
    if (reducedMotion.peek() || way.seconds === 0) return true
    // All frames are worked out beforehand: the browser then moves the pages even while scripts run.
    const frames = Math.round((way.seconds * 1000) / frameTime)
    const transforms = Array.from({ length: frames + 1 }, (_, index) => ({
      transform: this.showing(way.placeAt((index * frameTime) / 1000)),
    }))
    claimFrames(way.seconds * 1000)
    const animation = this.element.animate(transforms, frames * frameTime)
    const run = { animation, way }
    this.run = run
    await animation.finished.catch(() => {})
    if (this.run !== run) return false
    this.run = null
    return true
  }

  /** While scripts keep the page busy, the animation's own time stands still for them, but the pages move on. */
  private get seconds(): number {
    if (!this.run) return 0
    const { currentTime, startTime } = this.run.animation
    const passed = startTime === null ? 0 : performance.now() - Number(startTime) - frameTime
    return Math.max(Number(currentTime ?? 0), passed) / 1000
  }
}

import { signal } from '@preact/signals'
import type { FingerWatcher } from './fingers'
import { fitted, type Point, type Size, Zoom } from './zoom'

/** How far a page flicked aside would travel, in seconds of its speed. */
const coasting = 0.15
/** A flick this fast turns the page however short it was, in pixels a second. */
const flick = 300
const doubleTapScale = 2.5

/**
 * The pages of an image viewer side by side, and the zoom of the one that is seen. Moves the elements itself, so that
 * they keep to the fingers.
 */
export class ViewerStage implements FingerWatcher {
  readonly index = signal(0)
  private pages!: HTMLElement
  private zoom = Zoom.none
  private heldZoom = Zoom.none
  /** How far the pages are dragged aside, in pixels. */
  private aside = 0
  private heldAside = 0

  constructor(
    private readonly count: number,
    initialIndex: number,
    private readonly close: () => void,
  ) {
    this.index.value = initialIndex
  }

  /** Takes the element whose children are the pages. */
  show(pages: HTMLElement): void {
    this.pages = pages
    this.place(false)
  }

  hold(): void {
    // A picture that coasts stops where it is seen; one that is being magnified counts as magnified.
    const shown = shownTransform(this.page)
    if (Math.abs(shown.scale - this.zoom.scale) < 0.001) this.zoom = shown
    this.heldZoom = this.zoom
    this.heldAside = this.aside = shownTransform(this.pages).x - this.restingPlace * this.pages.clientWidth
    this.place(false)
  }

  move(from: Point, to: Point, growth: number, fingers: number): void {
    if (fingers === 1 && !Zoom.isZoomed(this.heldZoom)) {
      const aside = this.heldAside + to.x - from.x
      this.aside = this.hasNeighbour(aside) ? aside : aside / 3
    } else {
      this.aside = 0
      this.zoom = this.settled(Zoom.moved(this.heldZoom, from, to, growth))
    }
    this.place(false)
  }

  release(speed: Point): void {
    const isFlick = Math.abs(speed.x) > flick && Math.sign(speed.x) === Math.sign(this.aside)
    const isFar = Math.abs(this.aside) > this.pages.clientWidth / 2
    if ((isFlick || isFar) && this.hasNeighbour(this.aside)) this.turn(this.aside)
    else {
      const { scale, x, y } = this.zoom
      const coasted = { scale, x: x + speed.x * coasting, y: y + speed.y * coasting }
      this.zoom = Zoom.isZoomed(this.zoom) ? this.settled(coasted) : Zoom.none
      this.aside = 0
      this.place(true)
    }
  }

  tap(): void {
    this.aside = 0
    this.place(true)
    this.close()
  }

  doubleTap(at: Point): void {
    this.zoom = Zoom.isZoomed(this.zoom) ? Zoom.none : this.settled(Zoom.moved(Zoom.none, at, at, doubleTapScale))
    this.aside = 0
    this.place(true)
  }

  /** For the pinch of a touch pad. */
  grow(at: Point, growth: number): void {
    this.hold()
    this.zoom = this.settled(Zoom.moved(this.zoom, at, at, growth))
    if (!Zoom.isZoomed(this.zoom)) this.zoom = Zoom.none
    this.place(false)
  }

  /** Shows the page that comes in from the other side when the pages move this way. */
  turn(direction: number): void {
    if (!this.hasNeighbour(direction)) return
    this.zoom = Zoom.none
    this.aside = 0
    this.place(true)
    this.index.value -= Math.sign(direction) * this.readingSide
    this.place(true)
  }

  private hasNeighbour(direction: number): boolean {
    const next = this.index.peek() - Math.sign(direction) * this.readingSide
    return next >= 0 && next < this.count
  }

  /** The next page lies to the right, or to the left where text runs that way. */
  private get readingSide(): 1 | -1 {
    return getComputedStyle(this.pages).direction === 'rtl' ? -1 : 1
  }

  /** Where the pages stand while the current one is seen, in widths of a page. */
  private get restingPlace(): number {
    return -this.index.peek() * this.readingSide
  }

  private get page(): HTMLElement {
    return this.pages.children[this.index.peek()]!.firstElementChild as HTMLElement
  }

  private settled(zoom: Zoom): Zoom {
    const page: Size = { width: this.pages.clientWidth, height: this.pages.clientHeight }
    const image = this.page.querySelector('img')
    const picture = image?.naturalWidth
      ? fitted(page, { width: image.naturalWidth, height: image.naturalHeight })
      : page
    return Zoom.within(zoom, page, picture)
  }

  private place(isSmooth: boolean): void {
    this.pages.dataset.smooth = `${isSmooth}`
    const { scale, x, y } = this.zoom
    this.page.style.transform = `translate(${x}px, ${y}px) scale(${scale})`
    this.pages.style.transform = `translateX(calc(${this.restingPlace * 100}% + ${this.aside}px))`
  }
}

/** Where an element is right now, which may be halfway through a motion. */
function shownTransform(element: Element): Zoom {
  const { a: scale, e: x, f: y } = new DOMMatrix(getComputedStyle(element).transform)
  return { scale, x, y }
}

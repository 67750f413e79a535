import type { Point } from './zoom'

export interface FingerWatcher {
  /** Fingers touch down, or one comes or goes: whatever moves stops, and moves start from here. */
  hold(): void
  /** The fingers' middle went from one point to another, and they parted by a factor. */
  move(from: Point, to: Point, growth: number, fingers: number): void
  /** The last finger left, at a speed in pixels a second. */
  release(speed: Point): void
  tap(at: Point): void
  doubleTap(at: Point): void
}

/** A finger that strays no further than this, in pixels, taps. */
const slop = 8
/** How long a tap waits for a second one, and how far apart the two may be. */
const doubleTapTime = 300
const doubleTapReach = 40
/** Only what a finger did last tells how fast it left, in milliseconds. */
const speedWindow = 100

/** Reads one or two fingers, or a mouse, over an element that the browser neither scrolls nor zooms. */
export class Fingers {
  private readonly fingers = new Map<number, Point>()
  private trail: (Point & { readonly time: number })[] = []
  private start: { readonly middle: Point; readonly spread: number } | null = null
  private isTap = false
  private firstTap: { readonly at: Point; readonly timer: number } | null = null

  constructor(
    private readonly element: HTMLElement,
    private readonly watcher: FingerWatcher,
  ) {}

  /** Returns a function that stops listening. */
  listen(): () => void {
    const ends = new AbortController()
    const on = (type: string, act: (event: PointerEvent) => void) =>
      this.element.addEventListener(type, act as EventListener, ends)
    on('pointerdown', this.onDown)
    on('pointermove', this.onMove)
    on('pointerup', this.onUp)
    on('pointercancel', this.onUp)
    return () => {
      ends.abort()
      clearTimeout(this.firstTap?.timer)
    }
  }

  private readonly onDown = (event: PointerEvent) => {
    if (event.button !== 0 || this.fingers.size === 2) return
    this.element.setPointerCapture(event.pointerId)
    this.isTap = this.fingers.size === 0
    this.fingers.set(event.pointerId, pointOf(event))
    this.hold()
  }

  private readonly onMove = (event: PointerEvent) => {
    if (!this.fingers.has(event.pointerId) || !this.start) return
    this.fingers.set(event.pointerId, pointOf(event))
    const { middle, spread } = this.measure()
    if (this.isTap) {
      if (distance(middle, this.start.middle) < slop) return
      // The move starts here: counted from the first touch, the picture would jump.
      this.isTap = false
      this.hold()
    }
    this.trail = [
      ...this.trail.filter(({ time }) => event.timeStamp - time <= speedWindow),
      { ...middle, time: event.timeStamp },
    ]
    this.watcher.move(this.start.middle, middle, spread / this.start.spread, this.fingers.size)
  }

  private readonly onUp = (event: PointerEvent) => {
    if (!this.fingers.delete(event.pointerId)) return
    if (this.fingers.size > 0) this.hold()
    else if (this.isTap && event.type === 'pointerup') this.tap(pointOf(event))
    else this.watcher.release(this.speed(event.timeStamp))
  }

  private hold() {
    this.start = this.measure()
    this.trail = []
    this.watcher.hold()
  }

  private tap(at: Point) {
    const first = this.firstTap
    this.firstTap = null
    clearTimeout(first?.timer)
    if (first && distance(first.at, at) < doubleTapReach) {
      this.watcher.doubleTap(at)
      return
    }
    const timer = window.setTimeout(() => {
      this.firstTap = null
      this.watcher.tap(at)
    }, doubleTapTime)
    this.firstTap = { at, timer }
  }

  private measure() {
    const [one, other = one] = [...this.fingers.values()] as [Point, Point?]
    return { middle: { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 }, spread: distance(one, other) || 1 }
  }

  private speed(now: number): Point {
    const [first, last] = [this.trail[0], this.trail.at(-1)]
    if (!first || !last || last.time === first.time || now - last.time > speedWindow) return { x: 0, y: 0 }
    const seconds = (last.time - first.time) / 1000
    return { x: (last.x - first.x) / seconds, y: (last.y - first.y) / seconds }
  }
}

const pointOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

import type { VNode } from 'preact'
import type { ReaderPager } from './reader-pager'

export type DrawSlot = (index: number) => VNode

export interface PreparedSlot {
  readonly place: number
  readonly index: number
  readonly draw: DrawSlot
  readonly content: VNode
}

/** From the page in view: those a reader is likely to see next come first. */
const neighbours = [1, -1, 2, -2]

/**
 * The pages around the one in view, ready to be moved there. A page costs some milliseconds to mount, so only the one in
 * view is always up to date; the others follow one by one, and not while pages move.
 */
export class PreparedSlots {
  readonly #slots = new Map<number, PreparedSlot>()

  constructor(private readonly pager: ReaderPager) {}

  /** All that lies on the strip, in order. */
  list(draw: DrawSlot): readonly PreparedSlot[] {
    const { place } = this.pager
    if (!this.#isShown(place) || this.#slots.get(place)!.draw !== draw) this.#put(place, draw)
    return [...this.#slots.values()].sort((a, b) => a.place - b.place)
  }

  /** Answers whether there was something to do. */
  prepareNext(draw: DrawSlot, pageCount: number): boolean {
    const { place: inView, isMoving, indexAt } = this.pager
    const wanted = neighbours
      .map((step) => inView + step)
      .filter((place) => indexAt(place) >= 0 && indexAt(place) < pageCount)
    // While pages move, only what would be seen as a gap.
    const next = isMoving.peek()
      ? wanted.find((place) => Math.abs(place - inView) === 1 && !this.#slots.has(place))
      : (wanted.find((place) => !this.#isShown(place)) ?? wanted.find((place) => this.#slots.get(place)!.draw !== draw))
    if (next !== undefined) {
      this.#put(next, draw)
      return true
    }
    if (isMoving.peek()) return false
    const left = [...this.#slots.keys()].filter((place) => place !== inView && !wanted.includes(place))
    for (const place of left) this.#slots.delete(place)
    return left.length > 0
  }

  #isShown = (place: number) => this.#slots.get(place)?.index === this.pager.indexAt(place)

  #put(place: number, draw: DrawSlot) {
    const index = this.pager.indexAt(place)
    this.#slots.set(place, { place, index, draw, content: draw(index) })
  }
}

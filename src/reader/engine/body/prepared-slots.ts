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
 * view is always up to date; the others follow one by one, and none of them while pages move.
 */
export class PreparedSlots {
  readonly #slots = new Map<number, PreparedSlot>()

  constructor(private readonly pager: ReaderPager) {}

  /** All that lies on the strip, in order. */
  list(draw: DrawSlot): readonly PreparedSlot[] {
    const { place, isMoving } = this.pager
    if (this.#isStale(place, draw, isMoving.value)) this.#put(place, draw)
    return [...this.#slots.values()].sort((a, b) => a.place - b.place)
  }

  /** Answers whether there was something to do. */
  prepareNext(draw: DrawSlot, pageCount: number): boolean {
    const { place: inView, isMoving, indexAt } = this.pager
    const isBusy = isMoving.peek()
    const wanted = neighbours
      .map((step) => inView + step)
      .filter((place) => indexAt(place) >= 0 && indexAt(place) < pageCount)
    // A finger may already pull at a page that nobody expected.
    const next = (isBusy ? wanted.slice(0, 2) : wanted).find((place) => this.#isStale(place, draw, isBusy))
    if (next !== undefined) {
      this.#put(next, draw)
      return true
    }
    if (isBusy) return false
    const left = [...this.#slots.keys()].filter((place) => place !== inView && !wanted.includes(place))
    for (const place of left) this.#slots.delete(place)
    return left.length > 0
  }

  #isStale(place: number, draw: DrawSlot, isMoving: boolean): boolean {
    const slot = this.#slots.get(place)
    return slot?.index !== this.pager.indexAt(place) || (!isMoving && slot.draw !== draw)
  }

  #put(place: number, draw: DrawSlot) {
    const index = this.pager.indexAt(place)
    this.#slots.set(place, { place, index, draw, content: draw(index) })
  }
}

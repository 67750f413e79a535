import type { ReadonlySignal } from '@preact/signals'
import type { VNode } from 'preact'
import type { ReaderPager } from './reader-pager'

export interface SlotSource<Page> {
  /** None while it isn't there yet. */
  readonly pageAt: (index: number) => Page | null
  /** Another function when pages are to be drawn differently. */
  readonly drawSlot: (page: Page | null, index: number) => VNode
  /** What a page belongs to: when its owner lets that go, the page isn't shown a moment longer. */
  readonly wholeOf: (page: Page) => string
  /** True while nobody looks at the pager itself: nobody turns its pages then, and only the one in view is kept. */
  readonly isUnseen?: ReadonlySignal<boolean>
}

export interface PreparedSlot<Page> extends Pick<SlotSource<Page>, 'drawSlot'> {
  readonly place: number
  readonly index: number
  readonly page: Page | null
  readonly content: VNode
}

/** From the page in view: those a reader is likely to see next come first. */
const neighbours = [1, -1, 2, -2]
const reach = 2

/**
 * The pages around the one in view, ready to be moved there. A page costs some milliseconds to mount, so only the one in
 * view is always up to date; the others follow one by one, and not while pages move.
 */
export class PreparedSlots<Page> {
  private readonly slots = new Map<number, PreparedSlot<Page>>()

  constructor(private readonly pager: ReaderPager) {}

  /** All that lies on the strip, in order. */
  list(source: SlotSource<Page>): readonly PreparedSlot<Page>[] {
    const { place, indexAt, isMoving } = this.pager
    for (const [at, { page }] of this.slots) {
      // At once when pages rest: whoever owns what lies further away closes it then.
      if (!isMoving.peek() && Math.abs(at - place) > reach) this.slots.delete(at)
      const present = source.pageAt(indexAt(at))
      // Its owner may have let the whole go, and know nothing more of it.
      if (page && (!present || source.wholeOf(page) !== source.wholeOf(present))) this.slots.delete(at)
    }
    if (!this.isUpToDate(place, source)) this.put(place, source)
    return [...this.slots.values()].sort((a, b) => a.place - b.place)
  }

  /** Returns whether there was something to do. */
  prepareNext(source: SlotSource<Page>, pageCount: number): boolean {
    const { place: inView, isMoving, indexAt } = this.pager
    if (source.isUnseen?.peek() && !isMoving.peek()) return this.keepOnly(inView)
    const wanted = neighbours
      .map((step) => inView + step)
      .filter((place) => indexAt(place) >= 0 && indexAt(place) < pageCount)
    // While pages move, only what would be seen as a gap.
    const next = isMoving.peek()
      ? wanted.find((place) => Math.abs(place - inView) === 1 && !this.slots.has(place))
      : wanted.find((place) => !this.isUpToDate(place, source))
    if (next === undefined) return false
    this.put(next, source)
    return true
  }

  private keepOnly(place: number): boolean {
    const others = [...this.slots.keys()].filter((at) => at !== place)
    for (const at of others) this.slots.delete(at)
    return others.length > 0
  }

  private isUpToDate(place: number, { pageAt, drawSlot }: SlotSource<Page>): boolean {
    const slot = this.slots.get(place)
    const index = this.pager.indexAt(place)
    return slot?.index === index && slot.page === pageAt(index) && slot.drawSlot === drawSlot
  }

  private put(place: number, { pageAt, drawSlot }: SlotSource<Page>) {
    const index = this.pager.indexAt(place)
    const page = pageAt(index)
    this.slots.set(place, { place, index, page, drawSlot, content: drawSlot(page, index) })
  }
}

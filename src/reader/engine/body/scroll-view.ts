import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderPageAnchor } from '../values/page-anchor'
import type { ReaderTextPage } from '../values/text-page'
import { readerPieceAt, readerPieceElement, readerPlaceInView, readerTopOfPlace } from './scroll-place'
import { readerScrollSections } from './scroll-sections'

interface Parts {
  readonly scroller: Element
  readonly column: HTMLElement
  readonly above: HTMLElement
  readonly text: Element
  readonly below: HTMLElement
}

function partsOf(scroller: Element): Parts {
  const column = scroller.firstElementChild as HTMLElement
  const [above, text, below] = [...column.children] as HTMLElement[]
  return { scroller, column, above: above!, text: text!, below: below! }
}

export type ReaderScrollGoal = ReaderPageAnchor | 'end'

/** A piece of the chapter's sections: [from, to). */
interface Range {
  readonly from: number
  readonly to: number
}

/** How far beyond what is seen sections are kept ready, and from where on they are let go, in screens. */
const ready = 1.5
const far = 3

/**
 * Mounts of a long page only what is near the reader's eyes, a piece at a time, so that a chapter of any length opens and
 * scrolls at once. Whatever comes or goes, and however wrong the guess of its height was, the words in view stay in place.
 */
export class ReaderScrollView {
  readonly #sections
  readonly #heights: number[]
  readonly #range
  /** What of it was drawn last. */
  #drawn: Range | null = null
  #parts: Parts | null = null
  #above = 0
  /** A section in view, and where it stood before others came or went. */
  #pin: { readonly section: number; readonly top: number } | null = null
  #goal: ReaderScrollGoal | null = null

  constructor(
    readonly page: ReaderTextPage,
    start: ReaderScrollGoal | null,
  ) {
    this.#sections = readerScrollSections(page)
    this.#heights = this.#sections.map(({ height }) => height)
    const first = start ? Math.max(0, this.#sectionOf(start)) : 0
    this.#goal = start
    this.#range = signal<Range>({ from: first, to: Math.min(first + 2, this.#sections.length) })
  }

  get range(): ReadonlySignal<Range> {
    return this.#range
  }

  /** The mounted part, as a page of its own. */
  part({ from, to }: Range): ReaderTextPage {
    const paragraphs = this.#sections.slice(from, to).flatMap((section) => section.paragraphs)
    return { ...this.page, paragraphs, heading: from === 0 ? this.page.heading : null }
  }

  /** Whether the chapter's first (-1) or last (1) line is in view, and nothing lies beyond it. */
  isAt(end: 1 | -1): boolean {
    const { scrollHeight, clientHeight, scrollTop } = this.#parts!.scroller
    const { from, to } = this.#range.peek()
    if (end < 0) return from === 0 && scrollTop <= 1
    return to === this.#sections.length && scrollHeight - clientHeight - scrollTop <= 1
  }

  get placeInView(): ReaderPageAnchor | null {
    return readerPlaceInView(this.#parts!.text, this.#parts!.scroller.getBoundingClientRect())
  }

  /** To be called whenever the range was drawn, before it is seen. */
  settle(scroller: Element) {
    const before = this.#drawn
    const { from, to } = this.#range.peek()
    this.#drawn = this.#range.peek()
    const parts = partsOf(scroller)
    this.#parts = parts
    parts.below.style.height = `${this.#heightOf(to, this.#sections.length)}px`
    const guess = this.#heightOf(0, from)
    this.#setAbove(this.#pin ? this.#above + guess - this.#heightOf(0, before!.from) : guess)

    const tops = this.#readTops()
    // Of the last one it isn't known yet how far away the next will stand.
    for (const [index, top] of tops.slice(1).entries()) this.#heights[from + index] = top - tops[index]!
    if (this.#pin) this.#keepInPlace(tops[this.#pin.section - from]! - this.#pin.top, from)
    this.#pin = null
    parts.column.style.minHeight = ''
    if (this.#goal) this.#reach(this.#goal)
    this.#fill(0)
  }

  /** What was guessed wrong is made up for out of sight, above the text; where the chapter begins there is no such room. */
  #keepInPlace(moved: number, from: number) {
    const still = this.#above - moved
    const above = from > 0 && still > 0 ? still : this.#heightOf(0, from)
    this.#setAbove(above)
    if (above !== still) this.#parts!.scroller.scrollTop += above - still
  }

  #setAbove(height: number) {
    this.#above = Math.max(0, height)
    this.#parts!.above.style.height = `${this.#above}px`
  }

  /** To be called in each frame in which something moved. `mayLetGo`: nobody holds on to what is out of sight. */
  follow(mayLetGo: boolean) {
    if (!this.#parts || this.#drawn !== this.#range.peek()) return
    const view = this.#parts.scroller.getBoundingClientRect()
    const text = this.#parts.text.getBoundingClientRect()
    if (text.bottom < view.top || text.top > view.bottom) this.#mountAt(view.top - this.#topOfAll())
    else if (!this.#fill(ready * view.height) && mayLetGo) this.#letGo(far * view.height)
  }

  /** Answers whether the place is in this chapter. */
  goTo(goal: ReaderScrollGoal): boolean {
    const section = this.#sectionOf(goal)
    if (section < 0) return false
    const { from, to } = this.#range.peek()
    this.#goal = goal
    if (section < from || section >= to) this.#show({ from: section, to: Math.min(section + 2, this.#sections.length) })
    else if (this.#drawn === this.#range.peek()) this.#reach(goal)
    return true
  }

  #reach(goal: ReaderScrollGoal) {
    const { scroller, text } = this.#parts!
    this.#goal = null
    if (goal === 'end') {
      scroller.scrollTop = scroller.scrollHeight
      return
    }
    const piece = readerPieceAt(this.page.paragraphs, goal)!
    const isStart = piece === this.page.paragraphs[0] && goal.charStart <= piece.start
    const top = readerTopOfPlace(text, piece, goal.charStart)
    // The first words are shown with the chapter's title above them.
    if (isStart) scroller.scrollTop = 0
    else if (top !== null) scroller.scrollTop += top - scroller.getBoundingClientRect().top
  }

  /** Mounts one more section where the text ends less than so many pixels beyond what is seen. */
  #fill(reach: number): boolean {
    const { scroller, text } = this.#parts!
    const view = scroller.getBoundingClientRect()
    const { top, bottom } = text.getBoundingClientRect()
    const { from, to } = this.#range.peek()
    if (to < this.#sections.length && bottom < view.bottom + reach) this.#show({ from, to: to + 1 }, view.top)
    else if (from > 0 && top > view.top - reach) this.#show({ from: from - 1, to }, view.top)
    else return false
    return true
  }

  #letGo(distance: number) {
    const view = this.#parts!.scroller.getBoundingClientRect()
    const { from, to } = this.#range.peek()
    const tops = this.#readTops()
    if (tops.length > 1 && tops[1]! < view.top - distance) this.#show({ from: from + 1, to }, view.top)
    else if (tops.length > 1 && tops.at(-1)! > view.bottom + distance) this.#show({ from, to: to - 1 }, view.top)
  }

  /** For whoever drags the whole chapter along at once. */
  #mountAt(offset: number) {
    let section = 0
    for (let end = this.#heights[0]!; end < offset && section < this.#sections.length - 1; ) {
      section++
      end += this.#heights[section]!
    }
    this.#show({ from: section, to: Math.min(section + 2, this.#sections.length) })
  }

  #show(range: Range, viewTop?: number) {
    if (viewTop !== undefined) {
      const tops = this.#readTops()
      const inView = Math.max(
        0,
        tops.findLastIndex((top) => top <= viewTop),
      )
      this.#pin = { section: this.#range.peek().from + inView, top: tops[inView]! }
    }
    // Until all heights are set, the browser must not find the chapter too short for where it is scrolled to.
    if (this.#parts) this.#parts.column.style.minHeight = `${this.#parts.scroller.scrollHeight}px`
    this.#range.value = range
  }

  #sectionOf(goal: ReaderScrollGoal): number {
    if (goal === 'end') return this.#sections.length - 1
    const piece = readerPieceAt(this.page.paragraphs, goal)
    return piece ? this.#sections.findIndex(({ paragraphs }) => paragraphs.includes(piece)) : -1
  }

  /** Where the mounted sections begin on the screen. */
  #readTops(): readonly number[] {
    const { from, to } = this.#range.peek()
    const { text } = this.#parts!
    return this.#sections.slice(from, to).map(({ paragraphs }, index) => {
      const first = index === 0 ? text : readerPieceElement(text, paragraphs[0]!)!
      return first.getBoundingClientRect().top
    })
  }

  #topOfAll = () => this.#parts!.above.getBoundingClientRect().top
  #heightOf = (from: number, to: number) => this.#heights.slice(from, to).reduce((sum, height) => sum + height, 0)
}

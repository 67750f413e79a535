import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderTextPage } from '../values/text-page'
import { isScrolledTo } from './scroll-ends'
import { type ReaderScrollPlace, readerEdgeForPlace, readerPlaceInView, readerTopOfPiece } from './scroll-place'
import { type ReaderScrollGoal, ReaderScrollSections, readerPieceAt, type SectionRange } from './scroll-sections'

/** What a scrolling chapter is made of. In its column, empty elements stand for what isn't mounted above and below. */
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

/** How far beyond what is seen sections are kept ready, and from where on they are let go, in screens. */
const ready = 1.5
const far = 3

/**
 * Mounts of a long page only what is near the reader's eyes, a section at a time, so that a chapter of any length opens
 * and scrolls at once. Whatever comes or goes, and however wrong its height was guessed, the words in view stay in place.
 */
export class ReaderScrollView {
  private readonly sections: ReaderScrollSections
  private readonly mountedRange
  /** The range that was drawn last. */
  private drawn: SectionRange | null = null
  private parts: Parts | null = null
  private above = 0
  /** A section in view, and where it stood before others came or went. */
  private pin: { readonly section: number; readonly top: number } | null = null
  private goal: ReaderScrollGoal | null

  constructor(page: ReaderTextPage, start: ReaderScrollGoal | null) {
    this.sections = new ReaderScrollSections(page)
    const section = start ? this.sections.of(start) : -1
    // Words may have gone from the chapter since somebody was there.
    this.goal = section < 0 ? null : start
    this.mountedRange = signal(this.from(Math.max(0, section)))
  }

  get range(): ReadonlySignal<SectionRange> {
    return this.mountedRange
  }

  part(range: SectionRange): ReaderTextPage {
    return this.sections.part(range)
  }

  /** Whether the chapter's first (-1) or last (1) line is in view, and nothing lies beyond it. */
  isAt(end: 1 | -1): boolean {
    const { from, to } = this.mountedRange.peek()
    return (end < 0 ? from === 0 : to === this.sections.count) && isScrolledTo(end, this.parts!.scroller)
  }

  get placeInView(): ReaderScrollPlace | null {
    return readerPlaceInView(this.parts!.text, this.parts!.scroller.getBoundingClientRect())
  }

  /** To be called whenever the range was drawn, before it is seen. */
  settle(scroller: Element) {
    const before = this.drawn
    const range = this.mountedRange.peek()
    const { from, to } = range
    this.drawn = range
    this.parts = partsOf(scroller)
    this.parts.below.style.height = `${this.sections.heightOf(to)}px`
    const guess = this.sections.heightOf(0, from)
    this.setAbove(this.pin ? this.above + guess - this.sections.heightOf(0, before!.from) : guess)

    const tops = this.readTops()
    // Of the last one it isn't known yet how far away the next will stand.
    for (const [index, top] of tops.slice(1).entries()) this.sections.setHeight(from + index, top - tops[index]!)
    if (this.pin) this.keepInPlace(tops[this.pin.section - from]! - this.pin.top, from)
    this.pin = null
    this.parts.column.style.minHeight = ''
    if (this.goal) this.reach(this.goal)
    this.fill(0)
  }

  /** To be called in each frame in which something moved. `mayLetGo`: nobody holds on to what is out of sight. */
  follow(mayLetGo: boolean) {
    if (!this.parts || this.drawn !== this.mountedRange.peek()) return
    const view = this.parts.scroller.getBoundingClientRect()
    const text = this.parts.text.getBoundingClientRect()
    const { from, to } = this.drawn
    // A long jump, such as by the scroll bar, leads to where nothing is mounted.
    const isBehind = text.bottom < view.top && to < this.sections.count
    if (isBehind || (text.top > view.bottom && from > 0))
      this.show(this.from(this.sections.at(view.top - this.parts.above.getBoundingClientRect().top)))
    else if (!this.fill(ready * view.height) && mayLetGo) this.letGo(view)
  }

  /** Returns whether the place is in this chapter. */
  goTo(goal: ReaderScrollGoal): boolean {
    const section = this.sections.of(goal)
    if (section < 0) return false
    const { from, to } = this.mountedRange.peek()
    this.goal = goal
    if (section < from || section >= to) this.show(this.from(section))
    else if (this.drawn === this.mountedRange.peek()) this.reach(goal)
    return true
  }

  private reach(goal: ReaderScrollGoal) {
    const { scroller, text } = this.parts!
    const { paragraphs } = this.sections.page
    this.goal = null
    if (goal === 'end') {
      scroller.scrollTop = scroller.scrollHeight
      return
    }
    const piece = readerPieceAt(paragraphs, goal)!
    const edge = readerEdgeForPlace(text, piece, goal)
    // The first words are shown with the chapter's title above them.
    const isStart = goal.cut === undefined && piece === paragraphs[0] && goal.charStart <= piece.start
    if (isStart) scroller.scrollTop = 0
    else if (edge !== null) scroller.scrollTop += edge - scroller.getBoundingClientRect().top
  }

  /** Mounts one more section where the text ends less than so many pixels beyond what is seen. */
  private fill(reach: number): boolean {
    const { scroller, text } = this.parts!
    const view = scroller.getBoundingClientRect()
    const { top, bottom } = text.getBoundingClientRect()
    const { from, to } = this.mountedRange.peek()
    if (to < this.sections.count && bottom < view.bottom + reach) this.showBeside({ from, to: to + 1 })
    else if (from > 0 && top > view.top - reach) this.showBeside({ from: from - 1, to })
    else return false
    return true
  }

  /** All at once that is no longer near, since each change of the range draws the others again as well. */
  private letGo(view: DOMRect) {
    const { from, to } = this.mountedRange.peek()
    const tops = this.readTops()
    const near = ready * view.height
    if ((tops[1] ?? view.top) < view.top - far * view.height) {
      this.showBeside({ from: from + tops.findLastIndex((top) => top <= view.top - near), to })
    } else if (tops.at(-1)! > view.bottom + far * view.height) {
      this.showBeside({ from, to: from + tops.findIndex((top) => top >= view.bottom + near) })
    }
  }

  /** Another range around what is in view, which has to stay in place. */
  private showBeside(range: SectionRange) {
    const tops = this.readTops()
    const { top } = this.parts!.scroller.getBoundingClientRect()
    const inView = Math.max(
      0,
      tops.findLastIndex((it) => it <= top),
    )
    this.pin = { section: this.mountedRange.peek().from + inView, top: tops[inView]! }
    this.show(range)
  }

  private show(range: SectionRange) {
    // Until all heights are set, the browser must not find the chapter too short for where it is scrolled to.
    const { column, scroller } = this.parts!
    column.style.minHeight = `${scroller.scrollHeight}px`
    this.mountedRange.value = range
  }

  /** What was guessed wrong is made up for out of sight, above the text; where the chapter begins there is no such room. */
  private keepInPlace(moved: number, from: number) {
    const still = this.above - moved
    const above = from > 0 && still > 0 ? still : this.sections.heightOf(0, from)
    this.setAbove(above)
    if (above !== still) this.parts!.scroller.scrollTop += above - still
  }

  private setAbove(height: number) {
    this.above = Math.max(0, height)
    this.parts!.above.style.height = `${this.above}px`
  }

  /** Where the mounted sections begin on the screen. */
  private readTops(): readonly number[] {
    const { from, to } = this.mountedRange.peek()
    const { text } = this.parts!
    return Array.from({ length: to - from }, (_, index) =>
      index === 0
        ? text.getBoundingClientRect().top
        : readerTopOfPiece(text, this.sections.firstParagraphOf(from + index))!,
    )
  }

  private readonly from = (section: number): SectionRange => ({
    from: section,
    to: Math.min(section + 2, this.sections.count),
  })
}

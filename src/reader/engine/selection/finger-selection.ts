import { scrollerAround } from '../../../ui/layout/scroller-around'
import { isOnRange } from '../page/line-boxes'
import { placeAt } from './place-at'
import type { ReaderSelection } from './reader-selection'
import { pageAround, selectableTextsIn } from './selectable-text'
import { areSamePieces, piecesBetween, type TextPlace } from './selected-piece'
import { selectionEdges } from './selection-edges'
import { wordAt } from './text-units'

/** As long as phones wait themselves, in milliseconds. */
const holdTime = 400
/** How far a resting finger may stray, and how far beside a word it is still meant, in pixels. */
const slop = 10

interface Grip {
  readonly page: HTMLElement
  /** Both ends of what stays selected wherever the finger goes: the first word, or the place opposite a handle. */
  readonly fixed: readonly TextPlace[]
  readonly takesWords: boolean
  /** From the finger to the place it moves: a handle hangs below its line. */
  readonly across: number
  readonly down: number
}

/**
 * Selects text with a finger: a long press takes a word, and dragging on takes more; afterwards each end has a handle.
 * Phones have this themselves, but with a menu of their own that a page can't keep away.
 */
export class FingerSelection {
  private waiting = 0
  private finger = { x: 0, y: 0 }
  private grip: Grip | null = null
  private touch = new AbortController()

  constructor(
    private readonly root: HTMLElement,
    private readonly selection: ReaderSelection,
  ) {}

  /** Heard before the page, which must not take the same finger for a turn or a scroll. */
  listen(): () => void {
    const listeners = new AbortController()
    this.root.addEventListener('touchstart', this.start, { capture: true, passive: true, signal: listeners.signal })
    this.follow(this.root, listeners.signal)
    return () => {
      listeners.abort()
      this.touch.abort()
      clearTimeout(this.waiting)
      this.grip = null
    }
  }

  private follow(element: Element, signal: AbortSignal) {
    element.addEventListener('touchmove', this.move as EventListener, { capture: true, passive: false, signal })
    element.addEventListener('touchend', this.end as EventListener, { capture: true, signal })
    element.addEventListener('touchcancel', this.end as EventListener, { capture: true, signal })
  }

  private readonly start = (event: TouchEvent) => {
    clearTimeout(this.waiting)
    const touch = event.touches[0]
    const target = event.target as HTMLElement
    if (!touch || event.touches.length > 1) return
    this.grip = null
    this.finger = { x: touch.clientX, y: touch.clientY }
    // Text may be drawn anew under a finger. What was touched first still hears of it, but nothing around does.
    this.touch.abort()
    this.touch = new AbortController()
    this.follow(target, this.touch.signal)
    const handle = target.closest<HTMLElement>('[data-selection-handle]')
    if (handle) {
      event.stopPropagation()
      this.grabHandle(handle.dataset.selectionHandle === 'start')
    } else if (!target.closest('button, a')) this.waiting = window.setTimeout(() => this.takeWord(), holdTime)
  }

  private readonly move = (event: TouchEvent) => {
    const { clientX: x, clientY: y } = event.touches[0]!
    if (!this.grip) {
      if (Math.hypot(x - this.finger.x, y - this.finger.y) > slop) clearTimeout(this.waiting)
      return
    }
    event.preventDefault()
    event.stopPropagation()
    this.finger = { x, y }
    this.extend()
  }

  private readonly end = (event: TouchEvent) => {
    clearTimeout(this.waiting)
    if (!this.grip || event.touches.length > 0) return
    // Or the browser would make a tap of it.
    if (event.cancelable) event.preventDefault()
    event.stopPropagation()
    this.grip = null
    this.touch.abort()
    const selected = this.selection.selected.peek()
    if (selected) this.selection.select({ ...selected, held: null })
  }

  private takeWord() {
    const { x, y } = this.finger
    const touched = document.elementFromPoint(x, y)
    const page = touched && pageAround(touched)
    const place = page && placeAt(selectableTextsIn(page), x, y)
    const word = place && wordUnder(place, x, y)
    if (!word || !isOnRange(place.text.laidOut, word, x, y, { across: slop, down: slop })) return
    const { text } = place
    const fixed = [word.start, word.end].map((offset) => ({ text, offset }))
    this.hold({ page, fixed, takesWords: true, across: 0, down: 0 })
  }

  private grabHandle(isStart: boolean) {
    const pieces = this.selection.selected.peek()?.pieces ?? []
    const edges = selectionEdges(pieces)
    const [first, last] = [pieces[0], pieces.at(-1)]
    const page = first && pageAround(first.laidOut.element)
    if (!edges || !last || !page) return
    const edge = isStart ? edges.start : edges.end
    this.hold({
      page,
      fixed: [isStart ? { text: last, offset: last.end } : { text: first, offset: first.start }],
      takesWords: false,
      across: edge.x - this.finger.x,
      down: (edge.top + edge.bottom) / 2 - this.finger.y,
    })
  }

  private hold(grip: Grip) {
    this.grip = grip
    this.extend()
    const scroller = fullScrollerAround(grip.page)
    const scroll = () => {
      if (this.grip !== grip || !scroller) return
      if (scrollTowards(scroller, this.finger.y)) this.extend()
      requestAnimationFrame(scroll)
    }
    scroll()
  }

  private extend() {
    const { page, fixed, takesWords, across, down } = this.grip!
    // A long chapter is there in parts, and grows as it scrolls.
    const texts = selectableTextsIn(page)
    const [x, y] = [this.finger.x + across, this.finger.y + down]
    const place = placeAt(texts, x, y)
    if (!place) return
    const word = takesWords ? wordUnder(place, x, y) : null
    const reached = word ? [word.start, word.end] : [place.offset]
    const pieces = piecesBetween(texts, [...fixed, ...reached.map((offset) => ({ text: place.text, offset }))])
    // A handle drawn up to the other one leaves the last character selected.
    if (pieces.length === 0) return
    const known = this.selection.selected.peek()?.pieces ?? []
    const isChange = !areSamePieces(known, pieces)
    this.selection.select({ pieces: isChange ? pieces : known, isNative: false, held: { x, y } })
  }
}

/** The nearest place is before or behind the character that a finger is on. */
function wordUnder({ text: { laidOut, content }, offset }: TextPlace, x: number, y: number) {
  const isOnPrevious = isOnRange(laidOut, { start: offset - 1, end: offset }, x, y)
  return wordAt(content, isOnPrevious ? offset - 1 : offset)
}

/** How near to the edge of what is seen a finger must come, in pixels. */
const reach = 56
/** Pixels a frame, at the edge itself. */
const fastest = 14

/** The nearest box around an element that has something to scroll. */
function fullScrollerAround(element: HTMLElement): HTMLElement | null {
  const scroller = scrollerAround(element)
  return !scroller || scroller.scrollHeight > scroller.clientHeight ? scroller : fullScrollerAround(scroller)
}

/** Brings more text to a finger that waits at the upper or lower edge. Returns whether there was more. */
function scrollTowards(scroller: HTMLElement, y: number): boolean {
  const { top, bottom } = scroller.getBoundingClientRect()
  const beyond = Math.max(0, y - (bottom - reach)) - Math.max(0, top + reach - y)
  const before = scroller.scrollTop
  scroller.scrollTop += Math.min(1, Math.max(-1, beyond / reach)) * fastest
  return scroller.scrollTop !== before
}

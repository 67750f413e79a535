import { scrollerAround } from '../../../ui/layout/scroller-around'

/** How near to the edge of what is seen a finger must come, in pixels. */
const reach = 56
/** Pixels a frame, at the edge itself. */
const fastest = 14

/** The nearest box around an element that has something to scroll. */
export function fullScrollerAround(element: HTMLElement): HTMLElement | null {
  const scroller = scrollerAround(element)
  return !scroller || scroller.scrollHeight > scroller.clientHeight ? scroller : fullScrollerAround(scroller)
}

/** Brings more text to a finger that waits at the upper or lower edge. Answers whether there was more. */
export function scrollTowards(scroller: HTMLElement, y: number): boolean {
  const { top, bottom } = scroller.getBoundingClientRect()
  const beyond = Math.max(0, y - (bottom - reach)) - Math.max(0, top + reach - y)
  const before = scroller.scrollTop
  scroller.scrollTop += Math.min(1, Math.max(-1, beyond / reach)) * fastest
  return scroller.scrollTop !== before
}

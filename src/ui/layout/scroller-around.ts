/** The nearest box around an element that scrolls up and down, whether or not it is full; null for that of the window. */
export function scrollerAround(element: Element): HTMLElement | null {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(around).overflowY)) return around
  }
  return null
}

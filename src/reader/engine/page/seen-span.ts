import type { VerticalSpan } from '../cards/floating-place'

/** What is seen of the page that an element lies on: the nearest box that cuts off what is beyond it. */
export function seenSpan(element: Element): VerticalSpan | null {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflowY !== 'visible') return around.getBoundingClientRect()
  }
  return null
}

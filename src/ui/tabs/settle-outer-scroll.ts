import { scrollerAround } from '../layout/scroller-around'

function pinnedAround(tabs: Element): HTMLElement | null {
  let around = tabs.parentElement
  while (around && getComputedStyle(around).position !== 'sticky') around = around.parentElement
  return around
}

/**
 * Tabs often stay pinned at the top while the page scrolls under them. A page that was scrolled past them goes back to
 * where they are just pinned, so that the next view starts with its first line.
 */
export function settleOuterScroll(tabs: Element) {
  const header = pinnedAround(tabs)
  const page = header && scrollerAround(header)
  if (!header || !page) return
  const pinnedAt = Number.parseFloat(getComputedStyle(header).top) || 0
  header.style.position = 'static'
  const place = header.getBoundingClientRect().top - page.getBoundingClientRect().top + page.scrollTop
  header.style.position = ''
  if (page.scrollTop > place - pinnedAt) page.scrollTo({ top: place - pinnedAt, behavior: 'instant' })
}

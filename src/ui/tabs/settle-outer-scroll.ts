function nearest(start: Element, fits: (style: CSSStyleDeclaration) => boolean): HTMLElement | null {
  for (let element = start.parentElement; element; element = element.parentElement) {
    if (fits(getComputedStyle(element))) return element
  }
  return null
}

/**
 * Tabs often stay pinned at the top while the page scrolls under them. A page that was scrolled past them goes back to
 * where they are just pinned, so that the next view starts with its first line.
 */
export function settleOuterScroll(tabs: Element) {
  const header = nearest(tabs, ({ position }) => position === 'sticky')
  const page = header && nearest(header, ({ overflowY }) => overflowY === 'auto' || overflowY === 'scroll')
  if (!header || !page) return
  const pinnedAt = Number.parseFloat(getComputedStyle(header).top) || 0
  header.style.position = 'static'
  const place = header.getBoundingClientRect().top - page.getBoundingClientRect().top + page.scrollTop
  header.style.position = ''
  if (page.scrollTop > place - pinnedAt) page.scrollTo({ top: place - pinnedAt, behavior: 'instant' })
}

import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'

const tellers = new WeakMap<Element, (isNear: boolean) => void>()
const observers = new WeakMap<Element | Document, IntersectionObserver>()

/**
 * Whether an element lies within two screens of what the reader sees. A long list builds what stands in its rows only
 * then; the rows themselves need a size of their own. Say whether the row is there from the start, so that a page's
 * first frame is not empty.
 */
export function useNearView(element: RefObject<HTMLElement | null>, isNearAtFirst: boolean): boolean {
  const [isNear, setNear] = useState(isNearAtFirst)
  useLayoutEffect(() => {
    const row = element.current!
    const observer = observerFor(scrollerAround(row))
    // A row that holds the focus stays, or the keyboard would lose its place.
    tellers.set(row, (isNear) => setNear(isNear || row.contains(document.activeElement)))
    observer.observe(row)
    return () => observer.unobserve(row)
  }, [])
  return isNear
}

function observerFor(root: Element | Document): IntersectionObserver {
  const known = observers.get(root)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const { target, isIntersecting } of entries) tellers.get(target)?.(isIntersecting)
  }
  const observer = new IntersectionObserver(tell, { root, rootMargin: '200%' })
  observers.set(root, observer)
  return observer
}

function scrollerAround(element: Element): Element | Document {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(around).overflowY)) return around
  }
  return document
}

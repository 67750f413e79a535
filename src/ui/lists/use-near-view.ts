import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'
import { scrollerAround } from '../layout/scroller-around'

export interface NearView {
  readonly isNear: boolean
  /** How high the element was when it was last seen; null before. */
  readonly height: number | null
}

const tellers = new WeakMap<Element, (entry: IntersectionObserverEntry) => void>()
const observers = new WeakMap<Element | Document, IntersectionObserver>()

/**
 * Whether an element lies within two screens of what the reader sees, so that what stands in it need not exist before.
 * The caller says how it begins, since the browser tells only after the first frame. What `staysCovered` is left as it was
 * while another page or tab lies over it, so that it stands there at once when the reader comes back.
 */
export function useNearView(
  element: RefObject<HTMLElement | null>,
  { isNearAtFirst = false, staysCovered = false } = {},
): NearView {
  const [view, setView] = useState<NearView>({ isNear: isNearAtFirst, height: null })
  useLayoutEffect(() => {
    const watched = element.current!
    const observer = observerFor(scrollerAround(watched) ?? document)
    tellers.set(watched, ({ isIntersecting, boundingClientRect }) => {
      // The observer finds everything without a size that is covered.
      if (staysCovered && boundingClientRect.width === 0) return
      // What holds the focus stays, or the keyboard would lose its place.
      if (isIntersecting || watched.contains(document.activeElement)) setView({ isNear: true, height: null })
      else setView({ isNear: false, height: boundingClientRect.height })
    })
    observer.observe(watched)
    return () => observer.unobserve(watched)
  }, [])
  return view
}

function observerFor(root: Element | Document): IntersectionObserver {
  const known = observers.get(root)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const entry of entries) tellers.get(entry.target)?.(entry)
  }
  const observer = new IntersectionObserver(tell, { root, rootMargin: '200%' })
  observers.set(root, observer)
  return observer
}

import type { RefObject } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { claimFrames } from '../../platform/spare-frames'
import { scrollerAround } from '../layout/scroller-around'

interface NearViewOptions {
  readonly isNearAtFirst?: boolean
  readonly staysCovered?: boolean
  /** Told how high the element was when the reader had gone on. */
  readonly onLeft?: (height: number) => void
}

/** For so many milliseconds after the last rows have come the reader is taken to scroll on. */
const restAfterScrolling = 400

const tellers = new WeakMap<Element, (entry: IntersectionObserverEntry) => void>()
const observers = new WeakMap<Element | Document, IntersectionObserver>()

/**
 * Whether an element lies near what the reader sees, so that what stands in it need not exist before. The caller says how it
 * begins, since the browser tells only after the first frame. What `staysCovered` is left as it was while another page or tab
 * lies over it, so that it stands there at once when the reader comes back.
 */
export function useNearView(
  element: RefObject<HTMLElement | null>,
  { isNearAtFirst = false, staysCovered = false, onLeft }: NearViewOptions = {},
): boolean {
  const [isNear, setIsNear] = useState(isNearAtFirst)
  const latest = useRef(onLeft)
  latest.current = onLeft
  useLayoutEffect(() => {
    const watched = element.current!
    const observer = observerFor(scrollerAround(watched) ?? document)
    let wasNear = isNearAtFirst
    const tell = (wanted: boolean) => {
      wasNear = wanted
      setIsNear(wanted)
    }
    tellers.set(watched, ({ isIntersecting, boundingClientRect: { width, height } }) => {
      waiting.delete(watched)
      // The observer finds everything without a size that is covered.
      if (staysCovered && width === 0) return
      // What holds the focus stays, or the keyboard would lose its place.
      const isWanted = isIntersecting || watched.contains(document.activeElement)
      if (isWanted === wasNear) return
      if (isWanted) return wait(watched, () => tell(true))
      latest.current?.(height)
      tell(false)
    })
    observer.observe(watched)
    return () => {
      observer.unobserve(watched)
      waiting.delete(watched)
    }
  }, [])
  return isNear
}

/** What has come near and is to be told so. */
const waiting = new Map<Element, () => void>()
let isTakingTurns = false

function wait(element: Element, tell: () => void) {
  waiting.set(element, tell)
  if (!isTakingTurns) requestAnimationFrame(takeTurn)
  isTakingTurns = true
}

/** So many come in one frame, unless more are in sight already: each frame has a little to build, however fast the scroll. */
const mostAtOnce = 2

/** What the reader has passed before its turn has come is left out. */
function takeTurn() {
  isTakingTurns = waiting.size > 0
  if (!isTakingTurns) return
  requestAnimationFrame(takeTurn)
  claimFrames(restAfterScrolling)
  const inSight = [...waiting].filter(([element]) => isInSight(element))
  for (const [element, tell] of inSight.length > mostAtOnce ? inSight : [...inSight, ...waiting].slice(0, mostAtOnce)) {
    waiting.delete(element)
    tell()
  }
}

function isInSight(element: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

function observerFor(root: Element | Document): IntersectionObserver {
  const known = observers.get(root)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const entry of entries) tellers.get(entry.target)?.(entry)
  }
  const observer = new IntersectionObserver(tell, { root, rootMargin: '100%' })
  observers.set(root, observer)
  return observer
}

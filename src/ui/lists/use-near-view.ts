import type { RefObject } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { claimFrames, nextFrame } from '../../platform/spare-frames'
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
  if (!isTakingTurns) setTimeout(takeTurns)
  isTakingTurns = true
}

/** So much comes between two frames, in pixels: each has a little to build, however fast the scroll. */
const heightAtOnce = 200

async function takeTurns() {
  while (waiting.size > 0) {
    claimFrames(restAfterScrolling)
    build(heightAtOnce)
    await nextFrame()
    // What a quick finger has brought into sight meanwhile can't wait.
    build(0)
    await new Promise((resolve) => setTimeout(resolve))
  }
  isTakingTurns = false
}

/** The nearest come first, and all that are in sight; what the reader has passed before its turn has come is left out. */
function build(most: number) {
  const places = [...waiting].map(([element, tell]) => {
    const { top, bottom, height } = element.getBoundingClientRect()
    return { element, tell, height, distance: Math.max(top - innerHeight, -bottom) }
  })
  let room = most
  for (const { element, tell, height, distance } of places.sort((one, other) => one.distance - other.distance)) {
    if (room <= 0 && distance >= 0) break
    room -= height
    waiting.delete(element)
    tell()
  }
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

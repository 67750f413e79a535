import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'

const tellers = new WeakMap<Element, (width: number) => void>()
let observer: ResizeObserver | null = null

/**
 * One for all. Each observer's call is followed by the drawing of what it has changed, and the next one's question for a
 * width would make the browser lay the page out once more.
 */
function observerOfAll(): ResizeObserver {
  observer ??= new ResizeObserver((entries) => {
    for (const { target } of entries) tellers.get(target)?.(target.clientWidth)
  })
  return observer
}

/** The width that an element was given, known before its first frame is shown; until then the expected one. */
export function useWidth(element: RefObject<HTMLElement | null>, expected = 0): number {
  const [width, setWidth] = useState(expected)
  useLayoutEffect(() => {
    const box = element.current!
    // Tells the first width as well, when the browser has laid everything out. To ask for it here would make it do so twice.
    tellers.set(box, setWidth)
    observerOfAll().observe(box)
    return () => observerOfAll().unobserve(box)
  }, [])
  return width
}

import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'

/** The width that an element was given, known before its first frame is shown; until then the expected one. */
export function useWidth(element: RefObject<HTMLElement | null>, expected = 0): number {
  const [width, setWidth] = useState(expected)
  useLayoutEffect(() => {
    const box = element.current!
    // Tells the first width as well, when the browser has laid everything out. To ask for it here would make it do so twice.
    const observer = new ResizeObserver(() => setWidth(box.clientWidth))
    observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return width
}

import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'

/** How long something must stand in sight without a break, and how often that is checked, in milliseconds. */
const longEnough = 1000
const step = 250

interface SeenProps {
  readonly children: ComponentChildren
  /** Called once for each `of`. */
  readonly onSeen: () => void
  /** What is recommended here; another one is counted anew. Null counts nothing. */
  readonly of: string | null
}

/** Tells when a recommendation has really been seen: half of it for a second, with nothing over it. */
export function Seen({ children, onSeen, of }: SeenProps) {
  const place = useRef<HTMLDivElement>(null)
  const tell = useRef(onSeen)
  tell.current = onSeen
  useEffect(() => {
    if (of === null) return
    const element = place.current!
    let timer: ReturnType<typeof setInterval> | undefined
    const stop = () => clearInterval(timer)
    const watch = () => {
      let since = performance.now()
      stop()
      timer = setInterval(() => {
        if (!isUncovered(element)) since = performance.now()
        else if (performance.now() - since >= longEnough) {
          stop()
          observer.disconnect()
          tell.current()
        }
      }, step)
    }
    const observer = new IntersectionObserver(([entry]) => (entry!.isIntersecting ? watch() : stop()), {
      threshold: 0.5,
    })
    observer.observe(element)
    return () => {
      stop()
      observer.disconnect()
    }
  }, [of])
  return <div ref={place}>{children}</div>
}

/** Whether a finger on the middle of what shows of the element would touch it, in an app that somebody looks at. */
function isUncovered(element: Element): boolean {
  if (document.hidden) return false
  const { left, right, top, bottom } = element.getBoundingClientRect()
  const x = (Math.max(0, left) + Math.min(innerWidth, right)) / 2
  const y = (Math.max(0, top) + Math.min(innerHeight, bottom)) / 2
  return element.contains(document.elementFromPoint(x, y))
}

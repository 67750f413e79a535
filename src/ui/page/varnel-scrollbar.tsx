import type { ComponentChildren, RefObject } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import styles from './varnel-scrollbar.module.css'

export interface VarnelScrollbarProps {
  /** What scrolls, somewhere among the children. */
  readonly scroller: RefObject<HTMLElement | null>
  readonly showThumb: boolean
  /** Says where the list stands; asked again whenever it has scrolled. */
  readonly labelBuilder: () => string
  readonly children: ComponentChildren
}

const shortest = 48
const margin = 4

/** The stretch that the thumb has, and how the list's scrolling maps onto it. */
function measure(list: HTMLElement) {
  const track = list.clientHeight - 2 * margin
  const thumb = Math.min(track, Math.max(shortest, (track * list.clientHeight) / list.scrollHeight))
  const scrolls = list.scrollHeight - list.clientHeight
  return { thumb, perPixel: scrolls > 0 && track > thumb ? scrolls / (track - thumb) : 0 }
}

/** A thumb for long lists: while it is dragged, a label beside it tells where one is. */
export function VarnelScrollbar({ scroller, showThumb, labelBuilder, children }: VarnelScrollbarProps) {
  const thumb = useRef<HTMLDivElement>(null)
  const grabbedAt = useRef(0)
  const newestBuilder = useRef(labelBuilder)
  newestBuilder.current = labelBuilder
  /** Where the finger is, from the top; null while nobody drags. */
  const [dragTop, setDragTop] = useState<number | null>(null)
  const [label, setLabel] = useState('')

  const follow = () => {
    const list = scroller.current!
    const { thumb: length, perPixel } = measure(list)
    thumb.current!.style.height = `${length}px`
    thumb.current!.style.translate = `0 ${margin + (perPixel && list.scrollTop / perPixel)}px`
    if (thumb.current!.dataset.dragged === 'true') setLabel(newestBuilder.current())
  }

  useLayoutEffect(() => {
    const list = scroller.current!
    list.style.scrollbarWidth = 'none'
    list.addEventListener('scroll', follow, { passive: true })
    const relaid = new ResizeObserver(follow)
    relaid.observe(list)
    for (const content of list.children) relaid.observe(content)
    return () => {
      list.removeEventListener('scroll', follow)
      relaid.disconnect()
    }
  }, [])

  const start = (event: PointerEvent) => {
    thumb.current!.setPointerCapture(event.pointerId)
    grabbedAt.current = event.clientY - thumb.current!.getBoundingClientRect().top
    setLabel(labelBuilder())
    move(event)
  }
  const move = ({ clientY }: PointerEvent) => {
    const list = scroller.current!
    const top = clientY - list.getBoundingClientRect().top
    setDragTop(top)
    list.scrollTop = (top - grabbedAt.current - margin) * measure(list).perPixel
  }
  const end = () => setDragTop(null)

  return (
    <div class={styles.frame}>
      {children}
      <div
        ref={thumb}
        class={styles.thumb}
        data-shown={showThumb}
        data-dragged={dragTop !== null}
        aria-hidden="true"
        onPointerDown={start}
        onPointerMove={(event) => dragTop !== null && move(event)}
        onPointerUp={end}
        onPointerCancel={end}
      />
      {dragTop !== null && (
        <div class={styles.place} style={{ top: `${dragTop}px` }} aria-hidden="true">
          <span class={styles.label}>{label}</span>
        </div>
      )}
    </div>
  )
}

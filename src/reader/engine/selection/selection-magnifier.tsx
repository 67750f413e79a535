import { useLayoutEffect, useRef } from 'preact/hooks'
import { screenInsets } from '../../../platform/screen'
import type { SelectedPiece } from './selected-piece'
import styles from './selection-magnifier.module.css'

interface SelectionMagnifierProps {
  readonly page: HTMLElement
  readonly pieces: readonly SelectedPiece[]
  /** What a finger holds, in the window's coordinates. */
  readonly point: { readonly x: number; readonly y: number }
}

const size = { width: 124, height: 48 }
const zoom = 1.3
/** From the point up to the lens: clear of the finger. */
const rise = 34

/** Shows, larger and above the finger, the words that it covers. Near the top of the screen there is no room for it. */
export function SelectionMagnifier({ page, pieces, point: { x, y } }: SelectionMagnifierProps) {
  const lens = useRef<HTMLDivElement>(null)
  const shown = useRef<{ readonly pieces: readonly SelectedPiece[]; readonly items: readonly Element[] } | null>(null)
  const top = y - rise - size.height
  const fits = top >= screenInsets.value.top

  useLayoutEffect(() => {
    if (!fits) {
      shown.current = null
      return
    }
    const origin = page.getBoundingClientRect()
    const reach = size.height / zoom
    const items = Array.from(page.children).filter((item) => {
      const box = item.getBoundingClientRect()
      return box.bottom > y - reach && box.top < y + reach
    })
    const isSame = shown.current?.pieces === pieces && shown.current.items.every((item, index) => item === items[index])
    if (!isSame || shown.current?.items.length !== items.length) {
      lens.current!.replaceChildren(...items.map((item) => copyOf(item, origin)))
      shown.current = { pieces, items }
    }
    const across = size.width / 2 / zoom + origin.left - x
    const down = size.height / 2 / zoom + origin.top - y
    lens.current!.style.transform = `scale(${zoom}) translate(${across}px, ${down}px)`
  })

  if (!fits) return null
  const left = Math.min(Math.max(x - size.width / 2, 4), innerWidth - size.width - 4)
  return (
    <div
      class={styles.frame}
      style={{ left: `${left}px`, top: `${top}px`, width: `${size.width}px`, height: `${size.height}px` }}
      aria-hidden="true"
    >
      <div ref={lens} class={styles.lens} dir={page.dir as 'ltr' | 'rtl'} />
    </div>
  )
}

/** A picture of a part of the page, as far from the corner as the part itself is from the page's. */
function copyOf(item: Element, origin: DOMRect): Element {
  const { left, top, width } = item.getBoundingClientRect()
  const copy = item.cloneNode(true) as HTMLElement
  copy.style.cssText = `position:absolute;margin:0;left:${left - origin.left}px;top:${top - origin.top}px;width:${width}px`
  return copy
}

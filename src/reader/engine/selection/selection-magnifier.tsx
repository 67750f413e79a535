import { useLayoutEffect, useRef } from 'preact/hooks'
import { screenInsets } from '../../../platform/screen'
import styles from './selection-magnifier.module.css'

interface SelectionMagnifierProps {
  readonly page: HTMLElement
  /** What a finger holds, in the window's coordinates. */
  readonly point: { readonly x: number; readonly y: number }
}

const size = { width: 124, height: 48 }
const zoom = 1.3
/** From the point up to the lens: clear of the finger. */
const rise = 34

/** Shows, larger and above the finger, the words that it covers. Near the top of the screen there is no room for it. */
export function SelectionMagnifier({ page, point: { x, y } }: SelectionMagnifierProps) {
  const lens = useRef<HTMLDivElement>(null)
  const top = y - rise - size.height
  const fits = top >= screenInsets.value.top

  useLayoutEffect(() => {
    if (!fits) return
    const seen = size.height / zoom
    const near = Array.from(page.children, (item) => ({ item, box: item.getBoundingClientRect() })).filter(
      ({ box }) => box.bottom > y - seen && box.top < y + seen,
    )
    const copies = near.map(({ item, box }) => {
      const copy = item.cloneNode(true) as HTMLElement
      const left = size.width / 2 / zoom + box.left - x
      const down = size.height / 2 / zoom + box.top - y
      copy.style.cssText = `position:absolute;margin:0;left:${left}px;top:${down}px;width:${box.width}px`
      return copy
    })
    lens.current!.replaceChildren(...copies)
  })

  if (!fits) return null
  const left = Math.min(Math.max(x - size.width / 2, 4), innerWidth - size.width - 4)
  return (
    <div
      class={styles.frame}
      style={{ left: `${left}px`, top: `${top}px`, width: `${size.width}px`, height: `${size.height}px` }}
      aria-hidden="true"
    >
      <div ref={lens} class={styles.lens} dir={page.dir as 'ltr' | 'rtl'} lang={page.lang} style={{ scale: zoom }} />
    </div>
  )
}

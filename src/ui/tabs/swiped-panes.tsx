import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import styles from './swiped-panes.module.css'

interface SwipedPanesProps {
  readonly index: number
  /** The reader has swiped to another one. */
  readonly onChanged: (index: number) => void
  /** There the sheet's edges are the panes', and each scrolls within. */
  readonly inSheet?: boolean
  readonly children: readonly ComponentChildren[]
}

/** What tabs lead to, side by side: a swipe does the same as a tab. */
export function SwipedPanes({ index, onChanged, inSheet = false, children }: SwipedPanesProps) {
  const row = useRef<HTMLDivElement>(null)
  const shown = () => Math.round(Math.abs(row.current!.scrollLeft) / row.current!.clientWidth)
  useLayoutEffect(() => {
    if (shown() === index) return
    const { clientWidth } = row.current!
    // Places are negative where text runs from right to left.
    row.current!.scrollLeft =
      getComputedStyle(row.current!).direction === 'rtl' ? -index * clientWidth : index * clientWidth
  }, [index])
  return (
    <div
      ref={row}
      class={styles.row}
      data-in-sheet={inSheet}
      onScrollEnd={() => shown() !== index && onChanged(shown())}
    >
      {children.map((pane, place) => (
        <div key={place} class={styles.pane} inert={place !== index}>
          {pane}
        </div>
      ))}
    </div>
  )
}

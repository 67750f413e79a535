import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { Later } from '../layout/later'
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
  const chosen = useRef(index)
  chosen.current = index
  const width = useRef(0)
  const shown = () => Math.round(Math.abs(row.current!.scrollLeft) / row.current!.clientWidth)

  const settle = () => {
    const { clientWidth } = row.current!
    const left = chosen.current * clientWidth
    width.current = clientWidth
    // Places are negative where text runs from right to left.
    row.current!.scrollLeft = getComputedStyle(row.current!).direction === 'rtl' ? -left : left
  }
  useLayoutEffect(() => {
    // The first time the observer does it, once the frame is laid out.
    if (width.current > 0 && shown() !== index) settle()
  }, [index])
  useLayoutEffect(() => {
    const turned = new ResizeObserver(settle)
    turned.observe(row.current!)
    return () => turned.disconnect()
  }, [])

  const follow = () => {
    // After a turn of the phone the place is still that of the old width.
    const isAsWide = row.current!.clientWidth === width.current
    if (isAsWide && shown() !== chosen.current) onChanged(shown())
  }
  return (
    <div ref={row} class={styles.row} data-in-sheet={inSheet} onScroll={follow}>
      {children.map((pane, place) => (
        <Pane key={place} isShown={place === index} isNeeded={inSheet}>
          {pane}
        </Pane>
      ))}
    </div>
  )
}

interface PaneProps {
  readonly isShown: boolean
  /** Something depends on its height. */
  readonly isNeeded: boolean
  readonly children: ComponentChildren
}

/** The other panes come when there is time for them, so that the first one shows sooner. */
const Pane = ({ isShown, isNeeded, children }: PaneProps) => (
  <div class={styles.pane} inert={!isShown}>
    <Later isSeen={isShown || isNeeded}>{children}</Later>
  </div>
)

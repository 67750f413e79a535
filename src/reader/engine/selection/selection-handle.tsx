import type { SelectionEdge } from './selection-edges'
import styles from './selection-handle.module.css'

/** How far a handle hangs below its line, and how wide it is. */
export const selectionHandleSize = 22

/** The place to touch is larger: around the drop, and up into the line. */
const touchSize = 44
const touchMargin = 10

interface SelectionHandleProps {
  readonly edge: SelectionEdge
  readonly side: 'start' | 'end'
  readonly isShown: boolean
}

/** A drop at one end of the selected words, for a finger to pull. It hangs away from them, unless it would hang off the screen. */
export function SelectionHandle({ edge: { x, bottom, opensRight }, side, isShown }: SelectionHandleProps) {
  const half = selectionHandleSize / 2
  const hangsLeft = opensRight ? x >= half : x > innerWidth - half
  const drop = hangsLeft ? x - selectionHandleSize : x
  const touchable = hangsLeft ? x + touchMargin - touchSize : x - touchMargin
  const left = Math.min(Math.max(touchable, 0), innerWidth - touchSize)
  return (
    <span
      class={styles.handle}
      style={{
        left: `${left}px`,
        top: `${bottom - touchMargin}px`,
        width: `${touchSize}px`,
        height: `${touchSize}px`,
        visibility: isShown ? undefined : 'hidden',
      }}
      data-selection-handle={side}
      aria-hidden="true"
    >
      <span
        class={styles.drop}
        style={{ left: `${drop - left}px`, top: `${touchMargin}px`, width: `${selectionHandleSize}px` }}
        data-hangs={hangsLeft ? 'left' : 'right'}
      />
    </span>
  )
}

import type { SelectionEdge } from './selection-edges'
import styles from './selection-handle.module.css'

/** How far a handle hangs below its line. */
export const selectionHandleHeight = 22

interface SelectionHandleProps {
  readonly edge: SelectionEdge
  readonly side: 'start' | 'end'
  readonly isShown: boolean
}

/** A drop at one end of the selected words, for a finger to pull. It hangs away from them, and stays on the screen. */
export function SelectionHandle({ edge, side, isShown }: SelectionHandleProps) {
  const hangsLeft = edge.opensRight
    ? edge.x >= selectionHandleHeight / 2
    : edge.x > innerWidth - selectionHandleHeight / 2
  return (
    <span
      class={styles.handle}
      style={{ left: `${edge.x}px`, top: `${edge.bottom}px`, visibility: isShown ? undefined : 'hidden' }}
      data-hangs={hangsLeft ? 'left' : 'right'}
      data-selection-handle={side}
      aria-hidden="true"
    />
  )
}

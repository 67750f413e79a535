import type { ComponentChildren } from 'preact'
import styles from './varnel-wood-plank.module.css'
import { BoardLip, BoardTop, BookShadow } from './wood'

export interface VarnelWoodPlankProps {
  /** From the plank's top to the board, in pixels. */
  surfaceTop: number
  /** Where the covers stand that the caller places, from the start edge. */
  slots: readonly { readonly left: number; readonly width: number }[]
  children?: ComponentChildren
}

/** A bare board that fills what holds it, for covers that the caller arranges. Only to look at. */
export function VarnelWoodPlank({ surfaceTop, slots, children }: VarnelWoodPlankProps) {
  const [first, last] = [slots[0], slots.at(-1)]
  return (
    <div class={styles.plank} style={{ '--board-top': `${surfaceTop}px` }} aria-hidden="true">
      <BoardTop>
        {first && last && (
          <BookShadow
            start={first.left}
            width={last.left + last.width - first.left}
            castWidth={last.width * 0.22}
            isSoft
            touches
          />
        )}
      </BoardTop>
      {children}
      <BoardLip />
    </div>
  )
}

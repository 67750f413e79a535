import type { ComponentChildren } from 'preact'
import styles from './wood.module.css'

/** `phase` moves the grain along the board, from 0 to 1, so that neighbouring boards differ. */
export interface WoodProps {
  phase?: number
}

/** The top of a board. What holds it says by `--board-top` where it lies; `children` are the shadows on it. */
export const BoardTop = ({ phase = 0, children }: WoodProps & { children?: ComponentChildren }) => (
  <div class={styles.top} style={{ '--phase': phase % 1 }} aria-hidden="true">
    {children}
  </div>
)

/** The front edge of a board. */
export const BoardLip = ({ phase = 0 }: WoodProps) => (
  <div class={styles.lip} style={{ '--phase': (phase + 0.5) % 1 }} aria-hidden="true" />
)

/** The board's shadow on the wall below. */
export const WallShadow = () => <div class={styles.wallShadow} aria-hidden="true" />

export interface BookShadowProps {
  /** From the board's start to the book, in pixels. */
  start: number
  width: number
  /** How far the shadow falls beside the book; a fifth of its width unless given. */
  castWidth?: number
  /** Lets the shadow begin a little off the book. */
  isSoft?: boolean
  /** Darkens the line on which the book stands. */
  touches?: boolean
}

/** The light comes from the left in every reading direction. */
export const BookShadow = ({ start, width, castWidth = width * 0.22, isSoft, touches }: BookShadowProps) => (
  <span
    class={[styles.bookShadow, isSoft && styles.soft, touches && styles.touching].filter(Boolean).join(' ')}
    style={{ insetInlineStart: `${start}px`, width: `${width}px`, '--cast': `${castWidth}px` }}
  />
)

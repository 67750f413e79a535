import type { ComponentChildren } from 'preact'
import styles from './varnel-ghost.module.css'

interface VarnelGhostProps {
  /** Drawn from an example, as the real thing will be: its words and pictures show as blocks of that size. */
  readonly children: ComponentChildren
}

/** Stands where content will be, so that nothing jumps when it comes. */
export const VarnelGhost = ({ children }: VarnelGhostProps) => (
  <div class={styles.ghost} inert aria-hidden="true" data-key="ghost">
    {children}
  </div>
)

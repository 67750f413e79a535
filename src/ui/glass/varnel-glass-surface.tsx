import type { ComponentChildren } from 'preact'
import styles from './varnel-glass-surface.module.css'

/** A frosted pill for what floats over a page. */
export const VarnelGlassSurface = ({ children }: { children: ComponentChildren }) => (
  <div class={styles.surface}>{children}</div>
)

import type { ComponentChildren } from 'preact'
import styles from './authoring.module.css'

/** Rows on one ground, with a line between them. */
export const RowCard = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={styles.rows}>{children}</div>
)

import type { ComponentChildren } from 'preact'
import styles from './specimen.module.css'

export const Stack = ({ children }: { children: ComponentChildren }) => <div class={styles.stack}>{children}</div>

/** One state of a component under its name. */
export const Row = ({ name, children }: { name: string; children: ComponentChildren }) => (
  <div>
    <p class={styles.name}>{name}</p>
    <div class={styles.items}>{children}</div>
  </div>
)

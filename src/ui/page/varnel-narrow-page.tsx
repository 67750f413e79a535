import type { ComponentChildren } from 'preact'
import styles from './varnel-narrow-page.module.css'

export interface VarnelNarrowPageProps {
  readonly title: string
  readonly children: ComponentChildren
}

/** A plain page of text and buttons, never wider than one reads well. */
export const VarnelNarrowPage = ({ title, children }: VarnelNarrowPageProps) => (
  <div class={styles.page}>
    <header class={styles.bar}>
      <h1 class={styles.title}>{title}</h1>
    </header>
    <main class={styles.body}>
      <div class={styles.column}>{children}</div>
    </main>
  </div>
)

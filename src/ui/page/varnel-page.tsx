import type { ComponentChildren } from 'preact'
import { keyboardInset } from '../../platform/screen'
import { VarnelAppBar } from '../bars/varnel-app-bar'
import { PullToRefresh } from '../lists/pull-to-refresh'
import styles from './varnel-page.module.css'

export interface VarnelPageProps {
  readonly title: string
  readonly backLabel: string
  /** Between the children, which stand one below the other. */
  readonly gap?: number
  /** At the end of the bar. */
  readonly actions?: ComponentChildren
  /** For a page that can be pulled down for newer content. */
  readonly onRefresh?: () => Promise<unknown>
  /** Stays in sight below the column, also while somebody types. */
  readonly foot?: ComponentChildren
  readonly children: ComponentChildren
}

/** An ordinary page: the bar stays, one column scrolls below it. What the keyboard covers can be scrolled into sight. */
export const VarnelPage = ({ title, backLabel, gap = 12, actions, onRefresh, foot, children }: VarnelPageProps) => (
  <div
    class={foot ? `${styles.page} ${styles.footed}` : styles.page}
    style={{ '--keyboard': `${keyboardInset.value}px` }}
  >
    <VarnelAppBar title={title} backLabel={backLabel} actions={actions} />
    <main class={styles.body}>
      {onRefresh && <PullToRefresh onRefresh={onRefresh} />}
      <div class={styles.column} style={{ '--gap': `${gap}px` }}>
        {children}
      </div>
    </main>
    {foot}
  </div>
)

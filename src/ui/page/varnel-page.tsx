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
  readonly children: ComponentChildren
}

/** An ordinary page: the bar stays, one column scrolls below it. What the keyboard covers can be scrolled into sight. */
export const VarnelPage = ({ title, backLabel, gap = 12, actions, onRefresh, children }: VarnelPageProps) => (
  <div class={styles.page}>
    <VarnelAppBar title={title} backLabel={backLabel} actions={actions} />
    <main class={styles.body}>
      {onRefresh && <PullToRefresh onRefresh={onRefresh} />}
      <div class={styles.column} style={{ '--gap': `${gap}px`, '--keyboard': `${keyboardInset.value}px` }}>
        {children}
      </div>
    </main>
  </div>
)

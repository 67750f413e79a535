import type { ComponentChildren } from 'preact'
import styles from './varnel-sheet-footer.module.css'

export interface VarnelSheetFooterProps {
  /** Why the last attempt came to nothing. */
  readonly error?: string | null
  /** Two large buttons: the way out, and what the sheet is for. */
  readonly children: ComponentChildren
}

/** Stays at the foot of a sheet in which something is written or chosen. */
export const VarnelSheetFooter = ({ error, children }: VarnelSheetFooterProps) => (
  <footer class={styles.footer}>
    {error && (
      <p class={styles.error} role="alert">
        {error}
      </p>
    )}
    <div class={styles.actions}>{children}</div>
  </footer>
)

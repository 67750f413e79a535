import { VarnelButton } from '../controls/varnel-button'
import styles from './varnel-sheet-footer.module.css'

interface FooterAction {
  readonly label: string
  /** Left out while there is nothing that could be done. */
  readonly onPress?: () => void
  readonly 'data-key'?: string
}

interface VarnelSheetFooterProps {
  /** Why the last attempt came to nothing. */
  readonly error?: string | null
  /** What was written is on its way: until the answer is there, neither button does anything. */
  readonly isBusy: boolean
  /** The way out, or something else that can be done instead. */
  readonly other: FooterAction
  /** What the sheet is for. */
  readonly main: FooterAction
}

/** Stays at the foot of a sheet in which something is written or chosen. */
export const VarnelSheetFooter = ({ error, isBusy, other, main }: VarnelSheetFooterProps) => (
  <footer class={styles.footer}>
    {error && (
      <p class={styles.error} role="alert">
        {error}
      </p>
    )}
    <div class={styles.actions}>
      <VarnelButton
        label={other.label}
        variant="bordered"
        size="large"
        onPressed={isBusy ? undefined : other.onPress}
        data-key={other['data-key']}
      />
      <VarnelButton
        label={main.label}
        size="large"
        multiline
        loading={isBusy}
        onPressed={main.onPress}
        data-key={main['data-key']}
      />
    </div>
  </footer>
)

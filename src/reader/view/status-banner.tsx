import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import styles from './status-banner.module.css'

interface ReaderStatusBannerProps {
  readonly label: string
  /** Given where a press changes something. */
  readonly onTap?: () => void
}

/** Says something about the text in view, over it. */
export const ReaderStatusBanner = ({ label, onTap }: ReaderStatusBannerProps) => (
  <div class={styles.place} role="status" data-key="reader-status-banner">
    {onTap ? (
      <VarnelPressable class={styles.banner} onTap={onTap}>
        {label}
      </VarnelPressable>
    ) : (
      <p class={styles.banner}>{label}</p>
    )}
  </div>
)

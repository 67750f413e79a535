import { VarnelIcon } from '../icons/varnel-icon'
import styles from './varnel-offline-banner.module.css'

/** Says above a page that it may be out of date. */
export const VarnelOfflineBanner = ({ text }: { text: string }) => (
  <div class={styles.banner} role="status">
    <VarnelIcon name="clock" size={14} color="currentColor" />
    <span class={styles.text}>{text}</span>
  </div>
)

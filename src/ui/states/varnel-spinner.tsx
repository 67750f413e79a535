import styles from './varnel-spinner.module.css'

/** Something is under way. Takes the colour of the text around it. */
export const VarnelSpinner = ({ size }: { size: number }) => (
  <svg class={styles.spinner} viewBox="0 0 16 16" width={size} height={size} aria-hidden="true">
    <circle class={styles.arc} cx="8" cy="8" r="7" pathLength="100" style={{ strokeWidth: (1.5 * 16) / size }} />
  </svg>
)

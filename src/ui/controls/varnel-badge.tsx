import styles from './varnel-badge.module.css'

/** A count on a corner; without one, a dot that screen readers skip. */
export const VarnelBadge = ({ text }: { text?: string }) =>
  text ? <span class={styles.badge}>{text}</span> : <span class={styles.dot} aria-hidden="true" />

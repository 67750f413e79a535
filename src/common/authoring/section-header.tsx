import styles from './authoring.module.css'

interface SectionHeaderProps {
  readonly title: string
  /** At the end of the line, such as how many there are. */
  readonly trailing?: string
}

/** Stands above a part of an author's page. */
export const SectionHeader = ({ title, trailing }: SectionHeaderProps) => (
  <header class={styles.header}>
    <h2 class={styles.heading}>{title}</h2>
    {trailing && <span class={styles.trailing}>{trailing}</span>}
  </header>
)

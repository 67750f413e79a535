import type { ComponentChildren } from 'preact'
import styles from './section.module.css'

interface SectionProps {
  readonly title: string
  /** Behind the title. */
  readonly trailing?: ComponentChildren
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/** A part of the page with its title. */
export const Section = ({ title, trailing, children, ...rest }: SectionProps) => (
  <section class={styles.section} data-key={rest['data-key']}>
    <div class={styles.head}>
      <h3 class={styles.title}>{title}</h3>
      {trailing}
    </div>
    {children}
  </section>
)

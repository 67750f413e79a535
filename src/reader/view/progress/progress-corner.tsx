import styles from './progress-corner.module.css'

/** Rounded down: only the last page of a work says 100.0%. */
export function readerProgressPercentLabel(ratio: number): string {
  const perMille = Math.floor(Math.min(Math.max(ratio, 0), 1) * 1000)
  return `${Math.floor(perMille / 10)}.${perMille % 10}%`
}

interface ReaderProgressCornerProps {
  readonly ratio: number
  /** The page's margin, in pixels. */
  readonly endInset: number
}

/** How much of the whole work is read, at the lower corner of a page. */
export const ReaderProgressCorner = ({ ratio, endInset }: ReaderProgressCornerProps) => (
  <span
    class={styles.corner}
    style={{ '--end-inset': `${endInset}px` }}
    aria-hidden="true"
    data-key="reader-progress-corner"
  >
    {readerProgressPercentLabel(ratio)}
  </span>
)

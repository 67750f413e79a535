import { useLayoutEffect, useRef } from 'preact/hooks'
import { useWidth } from '../../ui/layout/use-width'
import styles from './fitted-label.module.css'

/** In parts of the size. Smaller letters would no longer be those that the reader asked for. */
const smallest = 0.6

interface FittedLabelProps {
  readonly label: string
  /** Of the letters, in pixels. */
  readonly size: number
  readonly isOneLine?: boolean
}

/** Smaller letters where the longest word would not fit; what is still too long breaks. */
export function FittedLabel({ label, size, isOneLine = false }: FittedLabelProps) {
  const element = useRef<HTMLSpanElement>(null)
  const width = useWidth(element)
  useLayoutEffect(() => {
    const span = element.current!
    span.dataset.measured = ''
    span.style.setProperty('--fit', '1')
    const share = span.clientWidth / span.scrollWidth
    span.style.setProperty('--fit', String(share < 1 ? Math.max(smallest, share * 0.97) : 1))
    delete span.dataset.measured
  }, [label, width])
  return (
    <span ref={element} class={styles.label} style={{ '--size': size }} data-one-line={isOneLine || undefined}>
      {label}
    </span>
  )
}

import { useLayoutEffect, useRef } from 'preact/hooks'
import { reducedMotion } from '../../platform/motion-preference'
import { VarnelInlineError } from '../../text/inline-error'
import styles from './authoring.module.css'

interface InlineErrorProps {
  readonly error: VarnelInlineError | null
  readonly 'data-key'?: string
}

/** Beside what it is about. A new one comes into sight by itself. */
export function InlineError({ error, ...rest }: InlineErrorProps) {
  const place = useRef<HTMLParagraphElement>(null)
  const message = error && VarnelInlineError.value(error)
  useLayoutEffect(() => {
    place.current?.scrollIntoView({ block: 'nearest', behavior: reducedMotion.peek() ? 'instant' : 'smooth' })
  }, [message])
  if (!message) return null
  return (
    <p ref={place} class={styles.error} role="alert" data-key={rest['data-key']}>
      {message}
    </p>
  )
}

import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import styles from './animated-height.module.css'

/** Grows and shrinks with what it holds, instead of jumping. */
export function AnimatedHeight({ children }: { children: ComponentChildren }) {
  const inner = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const content = inner.current!
    const outer = content.parentElement!
    const resized = new ResizeObserver(() => {
      outer.style.height = `${content.offsetHeight}px`
    })
    resized.observe(content)
    return () => resized.disconnect()
  }, [])
  return (
    <div class={styles.outer}>
      <div ref={inner}>{children}</div>
    </div>
  )
}

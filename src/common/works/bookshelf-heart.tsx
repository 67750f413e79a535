import { useLayoutEffect, useRef } from 'preact/hooks'
import { reducedMotion } from '../../platform/motion-preference'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './bookshelf-heart.module.css'

interface BookshelfHeartProps {
  readonly active: boolean
  readonly size: number
  readonly color?: string
}

/** Filled for a saved work. Animated when the reader saves it, not when the page opens with a saved one. */
export function BookshelfHeart({ active, size, color }: BookshelfHeartProps) {
  const heart = useRef<HTMLSpanElement>(null)
  const wasActive = useRef(active)
  useLayoutEffect(() => {
    const begins = active && !wasActive.current && !reducedMotion.peek()
    wasActive.current = active
    heart.current!.classList.toggle(styles.celebrating!, begins)
  }, [active])
  return (
    <span ref={heart} class={styles.heart} style={{ '--ring': color ?? 'var(--accent)' }}>
      <VarnelIcon name="heart" state={active ? 'active' : 'defaultState'} size={size} color={color} />
    </span>
  )
}

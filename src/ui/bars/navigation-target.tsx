/*
 * Draws one pressable place of a bar and, after a long press, its whole label for a moment. The
 * hold sets `isNamed`, which shows the label and starts the timer that clears it. `useLongPress`
 * drops the click of the finger that lets go, so a hold does not also run `onTap`.
 */
import type { ComponentChildren } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import { useLongPress } from '../controls/use-long-press'
import { VarnelPressable } from '../controls/varnel-pressable'
import styles from './navigation-target.module.css'

const readingTime = 1500

export interface NavigationTargetProps {
  readonly label: string
  readonly isCurrent: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
}

/** One place to tap in the bottom bar. Held down it shows its whole label, which the bar may have cut. */
export function NavigationTarget({ label, isCurrent, onTap, children }: NavigationTargetProps) {
  const [isNamed, setNamed] = useState(false)
  // Holding again while the label shows leaves the state at true, so the time is not extended.
  useEffect(() => {
    if (!isNamed) return
    const timer = setTimeout(() => setNamed(false), readingTime)
    return () => clearTimeout(timer)
  }, [isNamed])
  return (
    <VarnelPressable
      class={styles.target}
      onTap={onTap}
      aria-label={label}
      aria-current={isCurrent ? 'page' : undefined}
      {...useLongPress(() => setNamed(true))}
    >
      {children}
      {isNamed && <span class={styles.name}>{label}</span>}
    </VarnelPressable>
  )
}

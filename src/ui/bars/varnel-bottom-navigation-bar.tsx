import type { ComponentChildren } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import { useLongPress } from '../controls/use-long-press'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import styles from './varnel-bottom-navigation-bar.module.css'

/** How long a whole label stays, in milliseconds. */
const readingTime = 1500

export type VarnelBottomNavigationDestination = 'home' | 'explore' | 'library' | 'profile'

export type VarnelBottomNavigationLabels = Readonly<Record<VarnelBottomNavigationDestination | 'create', string>>

export interface VarnelBottomNavigationBarProps {
  /** None while the page behind the create button is in front. */
  readonly current: VarnelBottomNavigationDestination | null
  readonly labels: VarnelBottomNavigationLabels
  /** Told of every tap, also on the destination that is in front already. */
  readonly onDestinationSelected: (destination: VarnelBottomNavigationDestination) => void
  readonly onCreate: () => void
}

/** The main bar at the foot of the app: two destinations, the create button, two destinations. */
export function VarnelBottomNavigationBar(props: VarnelBottomNavigationBarProps) {
  const { current, labels, onDestinationSelected, onCreate } = props
  const target = (destination: VarnelBottomNavigationDestination, icon: VarnelIconName) => (
    <NavigationTarget
      label={labels[destination]}
      isCurrent={destination === current}
      onTap={() => onDestinationSelected(destination)}
    >
      <VarnelIcon name={icon} state={destination === current ? 'active' : 'defaultState'} size={24} />
      <span class={styles.label}>{labels[destination]}</span>
    </NavigationTarget>
  )
  return (
    <nav class={styles.bar}>
      <div class={styles.targets}>
        {target('home', 'home')}
        {target('explore', 'compass')}
        <NavigationTarget label={labels.create} isCurrent={false} onTap={onCreate}>
          <CreateMark />
        </NavigationTarget>
        {target('library', 'library')}
        {target('profile', 'user')}
      </div>
    </nav>
  )
}

interface NavigationTargetProps {
  readonly label: string
  readonly isCurrent: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
}

/** One place to tap in the bottom bar. Held down it shows its whole label, which the bar may have cut. */
function NavigationTarget({ label, isCurrent, onTap, children }: NavigationTargetProps) {
  const [isNamed, setNamed] = useState(false)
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

/** The raised round button in the middle of the bottom bar, 46 by 46. */
const CreateMark = () => (
  <svg viewBox="0 0 46 46" width="46" height="46" aria-hidden="true">
    <circle cx="23" cy="23" r="22" fill="var(--button-primary)" />
    <path d="M23 14.5v17M14.5 23h17" stroke="var(--on-button-primary)" stroke-width="2.6" stroke-linecap="round" />
  </svg>
)

import { CreateMark } from '../drawings/create-mark'
import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import { NavigationTarget } from './navigation-target'
import styles from './varnel-bottom-navigation-bar.module.css'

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

import styles from './segmented-tabs.module.css'
import { Tab, TabList } from './tab-list'
import type { TabsProps } from './varnel-tabs'

interface SegmentedTabsProps extends TabsProps {
  readonly size?: 'regular' | 'dense'
  readonly glass?: boolean
}

export function SegmentedTabs({ items, index, onChanged, size = 'regular', glass, ...rest }: SegmentedTabsProps) {
  const looks = [styles.track, styles[size], glass && styles.glass, !onChanged && styles.disabled]
  return (
    <TabList {...rest} class={looks.filter(Boolean).join(' ')} style={{ '--count': items.length, '--index': index }}>
      <span class={styles.thumb} aria-hidden="true" />
      {items.map((item, place) => (
        <Tab
          key={item.label}
          item={item}
          place={place}
          index={index}
          class={styles.segment}
          onTap={onChanged && (() => place !== index && onChanged(place))}
        >
          {item.label}
        </Tab>
      ))}
    </TabList>
  )
}

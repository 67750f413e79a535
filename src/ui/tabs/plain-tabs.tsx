import styles from './plain-tabs.module.css'
import { Tab, TabList } from './tab-list'
import type { TabsProps } from './varnel-tabs'

export const PlainTabs = ({ items, index, onChanged, ...rest }: TabsProps) => (
  <TabList {...rest} class={styles.row}>
    {items.map((item, place) => (
      <Tab key={item.label} item={item} place={place} index={index} class={styles.tab} onTap={() => onChanged?.(place)}>
        <span class={styles.label} data-label={item.label}>
          {item.label}
        </span>
      </Tab>
    ))}
  </TabList>
)

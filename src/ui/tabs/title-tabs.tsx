import { useRevealedTab } from './reveal-tab'
import { Tab, TabList } from './tab-list'
import styles from './title-tabs.module.css'
import type { TabsProps } from './varnel-tabs'

export const TitleTabs = ({ items, index, onChanged, ...rest }: TabsProps) => (
  <TabList {...rest} ref={useRevealedTab(index)} class={styles.row}>
    {items.map((item, place) => (
      <Tab key={item.label} item={item} place={place} index={index} class={styles.tab} onTap={() => onChanged?.(place)}>
        <span class={styles.label}>{item.label}</span>
        {item.trailing && <span class={styles.trailing}>{item.trailing}</span>}
      </Tab>
    ))}
  </TabList>
)

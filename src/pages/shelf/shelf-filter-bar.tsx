import type { ComponentChildren } from 'preact'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import styles from './shelf-filter-bar.module.css'

interface ShelfFilterBarProps<Filter> {
  readonly filters: readonly Filter[]
  readonly chosen: Filter
  readonly label: (filter: Filter) => string
  readonly onChosen: (filter: Filter) => void
  /** At the end of the bar. */
  readonly trailing?: ComponentChildren
}

/** Narrows what a section shows. */
export const ShelfFilterBar = <Filter,>(props: ShelfFilterBarProps<Filter>) => {
  const { filters, chosen, label, onChosen, trailing } = props
  return (
    <div class={styles.bar}>
      <VarnelTabs
        look="plain"
        items={filters.map(label)}
        index={filters.indexOf(chosen)}
        onChanged={(index) => onChosen(filters[index]!)}
      />
      {trailing}
    </div>
  )
}

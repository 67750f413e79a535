import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import styles from './book-tag-filter-button.module.css'

interface BookTagFilterButtonProps {
  /** How many filters count already. */
  readonly count: number
  readonly onTap: () => void
  readonly 'data-key'?: string
}

/** Opens the sheet of filters from the head of a list. */
export function BookTagFilterButton({ count, ...rest }: BookTagFilterButtonProps) {
  const text = useText(VarnelBookTagText)
  const isActive = count > 0
  return (
    <VarnelPressable
      {...rest}
      class={styles.button}
      roomy
      aria-pressed={isActive}
      aria-label={isActive ? text.filterSemantic({ count }) : text.filter}
    >
      <svg viewBox="0 0 12 12" width="12" height="12" aria-hidden="true">
        <path d="M.6 3.6h10.8M.6 8.4h10.8" stroke="currentColor" stroke-width="1.2" stroke-linecap="round" />
        <path d="M8.2 3.6v.01M3.8 8.4v.01" stroke="currentColor" stroke-width="3.6" stroke-linecap="round" />
      </svg>
      {isActive ? text.filterActive({ count }) : text.filter}
    </VarnelPressable>
  )
}

import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './book-tag-removable-chip.module.css'

export interface BookTagRemovableChipProps {
  readonly label: string
  /** When the label alone says too little. */
  readonly semanticLabel?: string
  readonly onRemove: () => void
  readonly 'data-key'?: string
}

/** Something that was chosen; a tap takes it away again. */
export function BookTagRemovableChip({ label, semanticLabel = label, onRemove, ...rest }: BookTagRemovableChipProps) {
  const text = useText(VarnelBookTagText)
  return (
    <VarnelPressable
      class={styles.target}
      onTap={onRemove}
      aria-label={text.remove({ label: semanticLabel })}
      data-key={rest['data-key']}
    >
      <span class={styles.chip}>
        <span class={styles.label}>{label}</span>
        <VarnelIcon name="close" size={12} color="var(--text-secondary)" />
      </span>
    </VarnelPressable>
  )
}

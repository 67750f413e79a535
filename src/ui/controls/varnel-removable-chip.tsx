/*
 * Shows a chosen thing as a chip that is one button as a whole: the cross is only drawn, and a tap
 * anywhere on it calls `onRemove`. It keeps no state, so it stays until its owner stops rendering
 * it.
 */
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { useText } from '../../text/use-text'
import { VarnelIcon } from '../icons/varnel-icon'
import { VarnelPressable } from './varnel-pressable'
import styles from './varnel-removable-chip.module.css'

export interface VarnelRemovableChipProps {
  readonly label: string
  /** When the label alone says too little. */
  readonly semanticLabel?: string
  readonly onRemove: () => void
  readonly 'data-key'?: string
}

/** Something that was chosen; a tap takes it away again. */
export function VarnelRemovableChip({ label, semanticLabel = label, onRemove, ...rest }: VarnelRemovableChipProps) {
  // Supplies the button's spoken name, a text built around `semanticLabel`, since the cross alone
  // does not put the removal into words.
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

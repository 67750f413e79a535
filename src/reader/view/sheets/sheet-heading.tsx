import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import styles from './reader-sheet.module.css'

interface ReaderSheetHeadingProps {
  readonly title: string
  readonly closeLabel: string
  /** Without it the sheet can't be closed now. */
  readonly onClose?: () => void
  readonly 'data-key': string
}

/** The title of a sheet over the text, with a way back to it. */
export const ReaderSheetHeading = ({ title, closeLabel, onClose, ...rest }: ReaderSheetHeadingProps) => (
  <div class={styles.heading}>
    <div class={styles.title}>
      <VarnelSheetHeader title={title} />
    </div>
    <VarnelPressable {...rest} class={styles.close} roomy onTap={onClose} aria-label={closeLabel}>
      <VarnelIcon name="close" size={20} color="var(--text-tertiary)" />
    </VarnelPressable>
  </div>
)

import type { ComponentChildren } from 'preact'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import styles from './setting-controls.module.css'

interface Choice {
  readonly label: string
  readonly isSelected: boolean
  readonly 'data-key'?: string
}

interface ReaderSettingChipProps {
  readonly label: string
  readonly onTap: () => void
  readonly 'data-key'?: string
}

/** Leads to a page of settings. */
export const ReaderSettingChip = ({ label, ...rest }: ReaderSettingChipProps) => (
  <VarnelPressable {...rest} class={styles.chip}>
    <span class={styles.chipLabel}>{label}</span>
    <VarnelIcon name="chevronRight" size={16} color="var(--reader-text-secondary)" />
  </VarnelPressable>
)

interface ReaderSettingSwatchProps extends Choice {
  readonly color: string
  readonly onTap: () => void
  /** In the middle of the colour. */
  readonly children?: ComponentChildren
}

/** One colour to choose. */
export const ReaderSettingSwatch = ({ color, label, isSelected, children, ...rest }: ReaderSettingSwatchProps) => (
  <VarnelPressable
    {...rest}
    class={styles.swatch}
    style={{ background: color }}
    aria-label={label}
    aria-pressed={isSelected}
  >
    {children}
  </VarnelPressable>
)

interface ReaderSettingOptionRowProps extends Choice {
  readonly hint?: string
  /** Without it there is nothing to choose now. */
  readonly onTap?: () => void
}

/** One of several ways to have something. */
export const ReaderSettingOptionRow = ({ label, hint, isSelected, ...rest }: ReaderSettingOptionRowProps) => (
  <VarnelPressable {...rest} class={styles.option} pressedScale={1} aria-pressed={isSelected}>
    <span class={styles.words}>
      <span class={styles.optionLabel}>{label}</span>
      {hint && <span class={styles.hint}>{hint}</span>}
    </span>
    {isSelected && <VarnelIcon name="check" size={20} color="var(--accent)" />}
  </VarnelPressable>
)

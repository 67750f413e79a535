import type { Signal } from '@preact/signals'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import styles from './profile-search-field.module.css'

interface ProfileSearchFieldProps {
  readonly text: Signal<string>
  readonly hint: string
  readonly clearLabel: string
  /** Also after the field was emptied. */
  readonly onChanged?: (text: string) => void
  readonly 'data-key': string
}

/** Finds something among the reader's own. */
export function ProfileSearchField({ text, hint, clearLabel, onChanged, ...rest }: ProfileSearchFieldProps) {
  const clear = () => {
    text.value = ''
    onChanged?.('')
  }
  return (
    <VarnelInput
      text={text}
      hint={hint}
      autocorrect={false}
      textInputAction="search"
      onChanged={onChanged}
      leading={<VarnelIcon name="search" size={18} color="var(--text-tertiary)" />}
      trailing={
        text.value && (
          <VarnelPressable
            class={styles.clear}
            roomy
            onTap={clear}
            aria-label={clearLabel}
            data-key={`${rest['data-key']}-clear`}
          >
            <VarnelIcon name="close" size={18} color="var(--text-tertiary)" />
          </VarnelPressable>
        )
      }
      data-key={rest['data-key']}
    />
  )
}

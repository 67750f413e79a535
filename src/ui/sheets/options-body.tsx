/*
 * Shows a titled list of options and passes on the one that is picked. `usePickOnce` stands
 * between the list and `onPick`: it moves the mark at once, calls `onPick` 150 ms later and
 * ignores further taps.
 */
import { type VarnelOption, VarnelOptionList } from '../controls/varnel-option-list'
import styles from './options-body.module.css'
import { usePickOnce } from './use-pick-once'
import { VarnelSheetHeader } from './varnel-sheet-header'

export interface OptionsContent<T> {
  readonly options: readonly VarnelOption<T>[]
  readonly selected: T | null
  readonly title: string
  readonly description?: string
}

interface OptionsBodyProps<T> extends OptionsContent<T> {
  readonly onPick: (value: T) => void
}

export function OptionsBody<T>({ options, selected, title, description, onPick }: OptionsBodyProps<T>) {
  // `selected` only sets the mark at first; a later change of the prop does not move it.
  const { chosen, pick } = usePickOnce(selected, onPick)
  return (
    <>
      <VarnelSheetHeader title={title} compact />
      {description && <p class={styles.description}>{description}</p>}
      <div class={styles.list}>
        <VarnelOptionList options={options} selected={chosen} onSelected={pick} />
      </div>
    </>
  )
}

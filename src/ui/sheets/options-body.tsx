import { useRef, useState } from 'preact/hooks'
import { type VarnelOption, VarnelOptionList } from '../controls/varnel-option-list'
import styles from './options-body.module.css'
import { VarnelSheetHeader } from './varnel-sheet-header'

/** Time to see the check mark move before the sheet goes. */
const farewell = 150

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
  const [chosen, choose] = useState(selected)
  const isClosing = useRef(false)
  const pick = (value: T) => {
    if (isClosing.current) return
    isClosing.current = true
    choose(() => value)
    setTimeout(() => onPick(value), farewell)
  }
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

import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelSemantics } from '../../text/semantics'
import { VarnelIcon } from '../icons/varnel-icon'
import styles from './varnel-option-list.module.css'
import { VarnelPressable } from './varnel-pressable'

export interface VarnelOption<T> {
  readonly label: string
  readonly description?: string | null
  readonly value: T
}

export interface VarnelOptionListProps<T> {
  readonly options: readonly VarnelOption<T>[]
  readonly selected: T | null
  /** The owner keeps the choice and hands in the new one; closing what holds the list is its business as well. */
  readonly onSelected: (value: T) => void
}

/** One of several, chosen from a card that scrolls. It opens with the chosen one in the middle. */
export function VarnelOptionList<T>({ options, selected, onSelected }: VarnelOptionListProps<T>) {
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const row = list.current?.querySelector<HTMLElement>('[aria-pressed=true]')
    if (row) list.current!.scrollTop = row.offsetTop + (row.offsetHeight - list.current!.clientHeight) / 2
  }, [])
  return (
    <div ref={list} class={styles.list}>
      <ul class={styles.card}>
        {options.map(({ label, description, value }, place) => (
          <li key={`${place} ${label}`} class={styles.option}>
            <VarnelPressable
              class={description ? `${styles.row} ${styles.tall}` : styles.row}
              pressedScale={1}
              onTap={() => onSelected(value)}
              aria-pressed={value === selected}
              aria-label={description ? VarnelSemantics.pair(label, description) : label}
            >
              <span class={styles.texts}>
                <span class={styles.label}>{label}</span>
                {description && <span class={styles.description}>{description}</span>}
              </span>
              <span class={styles.mark}>
                {value === selected && <VarnelIcon name="check" size={16} color="var(--text-primary)" />}
              </span>
            </VarnelPressable>
          </li>
        ))}
      </ul>
    </div>
  )
}

/*
 * Draws a tappable header with the current label and, on a tap, opens a menu dialog through the
 * navigator, anchored to where the control stands at that moment. Picking an entry closes the
 * dialog with its item, which then goes to `onChanged`. The choice is not kept here: the label
 * changes once the owner passes a new `value`.
 */
import { useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import { VarnelSemantics } from '../../text/semantics'
import { VarnelPressable } from '../controls/varnel-pressable'
import { SelectHeader, type SelectLook } from './select-header'
import { SelectMenu } from './select-menu'
import styles from './varnel-select.module.css'

export interface VarnelSelectProps<T> {
  readonly items: readonly T[]
  readonly value: T | null
  readonly itemLabel: (item: T) => string
  readonly onChanged?: (item: T) => void
  /** `field`: a box as wide as there is room. `text`: words in a row, as wide as the longest of them. */
  readonly look: SelectLook
  /** What is chosen here, for screen readers. */
  readonly semanticLabel?: string
  readonly 'data-key'?: string
}

/** Shows the current choice and drops down a list of the others. */
export function VarnelSelect<T>(props: VarnelSelectProps<T>) {
  const { items, value, itemLabel, onChanged, look, semanticLabel } = props
  const control = useRef<HTMLDivElement>(null)
  const label = value === null ? 'Select value' : itemLabel(value)

  const open = async () => {
    const anchor = control.current!.getBoundingClientRect()
    // Items are compared by identity, so an equal copy of `value` would stay in the list. With a,
    // b, c and b chosen, the menu offers a and c. A single item is kept even when it is the
    // current one, or the menu would be empty.
    const others = items.length > 1 && value !== null ? items.filter((item) => item !== value) : items
    // The item travels inside an object so that a falsy one, such as 0 or an empty string, still
    // differs from a dialog closed without a choice.
    const picked = await navigator.show<{ item: T }>({
      kind: 'dialog',
      view: (entry) => (
        <SelectMenu
          entry={entry}
          anchor={anchor}
          look={look}
          label={label}
          items={others.map((item) => ({ label: itemLabel(item), pick: () => navigator.close(entry, { item }) }))}
        />
      ),
    })
    if (picked) onChanged?.(picked.item)
  }

  // In the `text` look every label is also laid out, hidden from screen readers, to give the
  // control its width. The label serves as key there, so labels have to differ.
  return (
    <div ref={control} class={look === 'text' ? styles.text : styles.field} data-key={props['data-key']}>
      <VarnelPressable
        class={styles.control}
        pressedScale={1}
        roomy
        onTap={open}
        aria-haspopup="listbox"
        aria-label={semanticLabel && VarnelSemantics.pair(semanticLabel, label)}
      >
        <SelectHeader look={look} label={label} />
      </VarnelPressable>
      {look === 'text' &&
        items.map((item) => (
          <span key={itemLabel(item)} class={styles.measure} aria-hidden="true">
            {itemLabel(item)}
          </span>
        ))}
    </div>
  )
}

import type { ComponentChildren, Ref } from 'preact'
import { VarnelSemantics } from '../../text/semantics'
import { moveFocusByArrows } from '../controls/arrow-keys'
import { VarnelPressable } from '../controls/varnel-pressable'
import styles from './tab-list.module.css'
import type { VarnelTabItem } from './varnel-tabs'

interface TabListProps {
  readonly children: ComponentChildren
  readonly class?: string
  readonly style?: Readonly<Record<string, string | number>>
  readonly semanticLabel?: string
  readonly 'data-key'?: string
  readonly ref?: Ref<HTMLDivElement>
}

export const TabList = ({ semanticLabel, class: own, ...rest }: TabListProps) => (
  <div
    {...rest}
    class={`${styles.list} ${own}`}
    role="tablist"
    aria-label={semanticLabel}
    onKeyDown={moveFocusByArrows}
  />
)

interface TabProps {
  readonly item: VarnelTabItem
  readonly place: number
  /** The selected place; below 0 when there is none. */
  readonly index: number
  readonly onTap?: () => void
  readonly class?: string
  readonly children: ComponentChildren
}

/** One stop for the keyboard a row: the selected tab, or the first of a row without one. */
export const Tab = ({ item, place, index, class: own, ...rest }: TabProps) => (
  <VarnelPressable
    {...rest}
    class={`${styles.tab} ${own}`}
    roomy
    role="tab"
    aria-selected={place === index}
    aria-label={item.trailing ? VarnelSemantics.pair(item.label, item.trailing) : item.label}
    tabIndex={place === Math.max(index, 0) ? 0 : -1}
    pressedScale={1}
    data-key={`varnel-tab-${item.label}`}
  />
)

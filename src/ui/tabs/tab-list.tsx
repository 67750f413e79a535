import type { ComponentChildren, Ref } from 'preact'
import { moveFocusByArrows } from '../controls/arrow-keys'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelSemantics } from '../theme/semantics'
import type { VarnelTabItem } from './varnel-tabs'

interface TabListProps {
  readonly children: ComponentChildren
  readonly class?: string
  readonly style?: Readonly<Record<string, string | number>>
  readonly semanticLabel?: string
  readonly 'data-key'?: string
  readonly ref?: Ref<HTMLDivElement>
}

export const TabList = ({ semanticLabel, ...rest }: TabListProps) => (
  <div {...rest} role="tablist" aria-label={semanticLabel} onKeyDown={moveFocusByArrows} />
)

interface TabProps {
  readonly item: VarnelTabItem
  readonly isSelected: boolean
  readonly onTap?: () => void
  readonly class?: string
  readonly children: ComponentChildren
}

/** One stop for the keyboard a row: the selected tab, or any tab of a row without one. */
export const Tab = ({ item, isSelected, ...rest }: TabProps) => (
  <VarnelPressable
    {...rest}
    role="tab"
    aria-selected={isSelected}
    aria-label={item.trailing ? VarnelSemantics.pair(item.label, item.trailing) : item.label}
    tabIndex={isSelected ? 0 : -1}
    pressedScale={1}
    data-key={`varnel-tab-${item.label}`}
  />
)

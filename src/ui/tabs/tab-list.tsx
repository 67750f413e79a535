import type { ComponentChildren, Ref } from 'preact'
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

/** The arrow keys go from tab to tab, in the direction in which they are drawn. */
function moveFocus(event: KeyboardEvent) {
  const list = event.currentTarget as HTMLElement
  const tabs = [...list.querySelectorAll<HTMLElement>('[role=tab]:enabled')]
  const place = tabs.indexOf(document.activeElement as HTMLElement)
  const forward = getComputedStyle(list).direction === 'rtl' ? 'ArrowLeft' : 'ArrowRight'
  const isArrow = event.key === 'ArrowLeft' || event.key === 'ArrowRight'
  if (!isArrow || place < 0) return
  event.preventDefault()
  tabs.at((place + (event.key === forward ? 1 : -1)) % tabs.length)?.focus()
}

export const TabList = ({ semanticLabel, ...rest }: TabListProps) => (
  <div {...rest} role="tablist" aria-label={semanticLabel} onKeyDown={moveFocus} />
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

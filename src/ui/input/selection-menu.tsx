import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { VarnelSelectionText } from '../../text/groups/components/selection-text'
import { useText } from '../../text/use-text'
import { useEscape } from '../controls/use-escape'
import { VarnelPressable } from '../controls/varnel-pressable'
import { type SelectionAction, selectionActions } from './selection-actions'
import styles from './selection-menu.module.css'

interface Opened {
  readonly x: number
  readonly y: number
  readonly actions: readonly SelectionAction[]
}

/**
 * Gives the text within it the app's own menu, in the app's language, where the browser's can be kept away: under a
 * mouse. The menu that phones show over a selection is out of a page's reach.
 */
export function SelectionMenu({ children }: { children: ComponentChildren }) {
  const [opened, open] = useState<Opened | null>(null)
  const host = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const onContextMenu = (event: Event) => {
      const { pointerType, clientX: x, clientY: y, target } = event as PointerEvent
      if (pointerType !== 'mouse') return
      event.preventDefault()
      const actions = selectionActions(target as HTMLElement, host.current!)
      if (actions.length > 0) open({ x, y, actions })
    }
    host.current!.addEventListener('contextmenu', onContextMenu)
  }, [])

  return (
    <div ref={host} class={styles.host}>
      {children}
      {opened && <Menu {...opened} onClose={() => open(null)} />}
    </div>
  )
}

function Menu({ x, y, actions, onClose }: Opened & { readonly onClose: () => void }) {
  const text = useText(VarnelSelectionText)
  const menu = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const element = menu.current!
    element.showPopover()
    const { width, height } = element.getBoundingClientRect()
    element.style.left = `${Math.min(x, innerWidth - width - 8)}px`
    element.style.top = `${Math.max(8, y - height - 8)}px`
  }, [x, y])

  useEscape(onClose)

  return (
    <div
      ref={menu}
      popover="auto"
      class={styles.menu}
      role="menu"
      onToggle={(event) => event.newState === 'closed' && onClose()}
    >
      {actions.map(({ name, act }) => (
        <VarnelPressable
          key={name}
          class={styles.item}
          role="menuitem"
          // The text keeps the focus, and with it the selection.
          onMouseDown={(event) => event.preventDefault()}
          onTap={() => {
            onClose()
            act()
          }}
        >
          {text[name]}
        </VarnelPressable>
      ))}
    </div>
  )
}

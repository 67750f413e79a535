import { useLayoutEffect, useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { StackEntry } from '../../navigation/stack-entry'
import { reducedMotion } from '../../platform/motion-preference'
import { moveFocusByArrows } from '../controls/arrow-keys'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelDivider } from '../layout/varnel-divider'
import { SelectHeader, type SelectLook } from './select-header'
import styles from './select-menu.module.css'

export interface SelectMenuProps {
  readonly entry: StackEntry
  /** Where the closed control stands. */
  readonly anchor: DOMRect
  readonly look: SelectLook
  readonly label: string
  readonly items: readonly { readonly label: string; readonly pick: () => void }[]
}

const time = () => (reducedMotion.peek() ? 0 : 250)

/** Grows downwards over the control, or upwards where there is more room. */
function unfold(panel: HTMLElement, list: HTMLElement, anchor: DOMRect) {
  const overhang = panel.offsetHeight - list.offsetHeight - anchor.height
  const below = innerHeight - anchor.bottom
  const isUp = list.offsetHeight > below && anchor.top > below
  if (isUp) panel.style.bottom = `${innerHeight - anchor.bottom - overhang / 2}px`
  else panel.style.top = `${anchor.top - overhang / 2}px`
  list.animate(
    { height: ['0px', `${list.offsetHeight}px`], opacity: [0, 1] },
    { duration: time(), easing: 'cubic-bezier(0.2, 0, 0, 1)' },
  )
}

const fold = (panel: HTMLElement, list: HTMLElement) => {
  const timing = { duration: time(), easing: 'cubic-bezier(0.3, 0, 1, 1)', fill: 'forwards' } as const
  panel.animate({ opacity: [1, 0] }, timing)
  return list.animate({ height: [`${list.offsetHeight}px`, '0px'] }, timing).finished
}

export function SelectMenu({ entry, anchor, look, label, items }: SelectMenuProps) {
  const panel = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const close = () => navigator.close(entry)

  useLayoutEffect(() => {
    unfold(panel.current!, list.current!, anchor)
    navigator.settle(entry)
    list.current!.querySelector('button')?.focus({ preventScroll: true })
    // What it hangs on has moved.
    window.addEventListener('resize', close)
    return () => window.removeEventListener('resize', close)
  }, [])

  const isLeaving = entry.phase.value === 'leaving'
  useLayoutEffect(() => {
    if (isLeaving) void fold(panel.current!, list.current!).then(() => navigator.unmount(entry))
  }, [isLeaving])

  return (
    <>
      <button type="button" class={styles.barrier} tabIndex={-1} aria-hidden="true" onClick={close} />
      <div ref={panel} class={styles.panel} style={{ left: `${anchor.left}px`, width: `${anchor.width}px` }}>
        <button
          type="button"
          class={`${styles.header} ${styles[look]}`}
          tabIndex={-1}
          aria-hidden="true"
          onClick={close}
        >
          <SelectHeader look={look} label={label} />
        </button>
        <div ref={list} class={styles.list} role="listbox" aria-label={label} onKeyDown={moveFocusByArrows}>
          {items.map((item) => (
            <VarnelPressable
              key={item.label}
              class={`${styles.item} ${styles[look]}`}
              pressedScale={1}
              role="option"
              aria-selected={false}
              onTap={item.pick}
            >
              <VarnelDivider />
              <span class={styles.label}>{item.label}</span>
            </VarnelPressable>
          ))}
        </div>
      </div>
    </>
  )
}

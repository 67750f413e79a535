import { effect } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { FingerSelection } from './finger-selection'
import type { ReaderSelectionMenuActions } from './menu-actions'
import { followNativeSelection } from './native-selection'
import type { ReaderSelection } from './reader-selection'
import { SelectionOverlay } from './selection-overlay'
import { SelectionPaint } from './selection-paint'
import styles from './selection-scope.module.css'
import { leaveTapsToSelection } from './selection-taps'
import type { ReaderTextSelection } from './text-selection'

interface ReaderSelectionScopeProps {
  readonly selection: ReaderSelection
  /** What can be done with selected words beside copying them. */
  readonly actionsOf?: (selection: ReaderTextSelection) => ReaderSelectionMenuActions
  readonly children: ComponentChildren
}

/** Lets the words on the pages within it be selected: with a mouse as everywhere, with a finger by a long press. */
export function ReaderSelectionScope({ selection, actionsOf, children }: ReaderSelectionScopeProps) {
  const root = useRef<HTMLDivElement>(null)
  const selected = selection.selected.value

  useLayoutEffect(() => {
    const paint = new SelectionPaint()
    const endings = [
      new FingerSelection(root.current!, selection).listen(),
      followNativeSelection(root.current!, selection),
      effect(() => {
        const { pieces = [], isNative } = selection.selected.value ?? {}
        paint.show(isNative ? [] : pieces)
      }),
      leaveTapsToSelection(root.current!, selection),
    ]
    return () => {
      for (const end of endings) end()
      selection.clearIfAny()
    }
  }, [selection])

  return (
    <div ref={root} class={styles.scope}>
      {children}
      {selected && <SelectionOverlay selection={selection} selected={selected} actionsOf={actionsOf} />}
    </div>
  )
}

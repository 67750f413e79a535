import { effect } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { FingerSelection } from './finger-selection'
import type { ReaderSelectionMenuActions } from './menu-actions'
import { followNativeSelection } from './native-selection'
import type { ReaderSelection, Selected } from './reader-selection'
import { SelectionOverlay } from './selection-overlay'
import { SelectionPaint } from './selection-paint'
import styles from './selection-scope.module.css'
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

/**
 * A tap on the page beside selected words only clears them, and the end of a drag with the mouse is no tap. Also tells
 * the styles what the reader points with: the browser selects for a mouse, and must not for a finger.
 */
function leaveTapsToSelection(root: HTMLElement, selection: ReaderSelection): () => void {
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  let before: Selected | null = null
  // Menus and cards over the page answer taps themselves.
  const isOnPage = ({ target }: Event) => !(target as Element).closest('[popover]')

  const pointWith = (isMouse: boolean) => {
    root.dataset.pointer = isMouse ? 'mouse' : 'finger'
  }
  pointWith(!matchMedia('(pointer: coarse)').matches)

  const press = (event: PointerEvent) => {
    pointWith(event.pointerType === 'mouse')
    before = isOnPage(event) ? selection.selected.peek() : null
  }
  const tap = (event: MouseEvent) => {
    const selected = selection.selected.peek()
    if (!isOnPage(event) || (!before && !selected)) return
    event.preventDefault()
    event.stopPropagation()
    if (selected === before) selection.clearIfAny()
    before = null
  }
  root.addEventListener('pointerdown', press, options)
  root.addEventListener('click', tap, options)
  // The browser's own menu would stand over ours.
  root.addEventListener('contextmenu', (event) => event.preventDefault(), options)
  return () => listeners.abort()
}

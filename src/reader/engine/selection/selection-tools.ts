import { effect } from '@preact/signals'
import { FingerSelection } from './finger-selection'
import { selectWithKeys } from './key-selection'
import { followNativeSelection } from './native-selection'
import type { ReaderSelection, Selected } from './reader-selection'
import { SelectionPaint } from './selection-paint'

export { SelectionOverlay } from './selection-overlay'

/** Lets a mouse, keys and fingers select words inside an element. Returns a function that stops it. */
export function letSelect(root: HTMLElement, selection: ReaderSelection): () => void {
  const paint = new SelectionPaint()
  const endings = [
    new FingerSelection(root, selection).listen(),
    followNativeSelection(root, selection),
    selectWithKeys(root),
    effect(() => {
      const { pieces = [], isNative } = selection.selected.value ?? {}
      paint.show(isNative ? [] : pieces)
    }),
    leaveTapsToSelection(root, selection),
  ]
  return () => {
    for (const end of endings) end()
    selection.clearIfAny()
  }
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

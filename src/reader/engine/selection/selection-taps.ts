import type { ReaderSelection } from './reader-selection'

/**
 * A tap on the page beside selected words only clears them, and the end of a drag with the mouse is no tap. Also tells
 * the styles what the reader points with: the browser selects for a mouse, and must not for a finger.
 */
export function leaveTapsToSelection(root: HTMLElement, selection: ReaderSelection): () => void {
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  let wasSelected = false
  // Menus and cards over the page answer taps themselves.
  const isOnPage = ({ target }: Event) => !(target as Element).closest('[popover]')

  const pointWith = (isMouse: boolean) => {
    root.dataset.pointer = isMouse ? 'mouse' : 'finger'
  }
  pointWith(!matchMedia('(pointer: coarse)').matches)

  const press = (event: PointerEvent) => {
    pointWith(event.pointerType === 'mouse')
    wasSelected = selection.selected.peek() !== null && isOnPage(event)
  }
  const tap = (event: MouseEvent) => {
    const selected = selection.selected.peek()
    if (!isOnPage(event) || (!wasSelected && !selected)) return
    event.preventDefault()
    event.stopPropagation()
    wasSelected = false
    // What a mouse selected the browser clears by itself, if the click was meant for that.
    if (!selected?.isNative) selection.clearIfAny()
  }
  root.addEventListener('pointerdown', press, options)
  root.addEventListener('click', tap, options)
  // The browser's own menu would stand over ours.
  root.addEventListener('contextmenu', (event) => event.preventDefault(), options)
  return () => listeners.abort()
}

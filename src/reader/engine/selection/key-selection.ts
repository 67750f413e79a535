import { selectableTextsIn } from './selectable-text'

/** Where an arrow moves an end of the selected words, in the browser's own terms. */
const moves: Readonly<Record<string, readonly [direction: string, unit: string]>> = {
  ArrowLeft: ['left', 'word'],
  ArrowRight: ['right', 'word'],
  ArrowUp: ['backward', 'line'],
  ArrowDown: ['forward', 'line'],
}

/**
 * Shift with an arrow selects the first paragraph in view. After that it moves the end of what is selected, and together
 * with Alt its start. Returns a function that stops it.
 */
export function selectWithKeys(root: HTMLElement): () => void {
  const press = (event: KeyboardEvent) => {
    const { key, shiftKey, altKey, ctrlKey, metaKey } = event
    const move = moves[key]
    const isElsewhere = root.closest('[inert]') || (event.target as Element).closest('input, textarea, [popover]')
    if (!move || !shiftKey || ctrlKey || metaKey || isElsewhere) return
    event.preventDefault()
    // A page that was touched last keeps the browser from selecting.
    root.dataset.pointer = 'mouse'
    const selection = getSelection()!
    if (selection.isCollapsed || !selection.getRangeAt(0).intersectsNode(root)) {
      const paragraph = firstInView(root)
      if (paragraph) selection.selectAllChildren(paragraph)
      return
    }
    const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0)
    // The browser moves the end that was named last.
    if (altKey) selection.setBaseAndExtent(endContainer, endOffset, startContainer, startOffset)
    else selection.setBaseAndExtent(startContainer, startOffset, endContainer, endOffset)
    selection.modify('extend', ...move)
  }
  document.addEventListener('keydown', press)
  return () => document.removeEventListener('keydown', press)
}

function firstInView(root: Element): Element | undefined {
  return selectableTextsIn(root)
    .filter(({ slice }) => slice)
    .map(({ laidOut }) => laidOut.element)
    .find((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect()
      return !element.closest('[inert]') && right > 0 && left < innerWidth && bottom > 0 && top < innerHeight
    })
}

import type { ReaderSelection } from './reader-selection'
import { type SelectableText, selectableTextsIn } from './selectable-text'
import { areSamePieces, type SelectedPiece, selectedPiece } from './selected-piece'
import { readerSelectedText } from './selection-spans'

/** Takes over what is selected with a mouse or with keys. Returns a function that stops it. */
export function followNativeSelection(root: HTMLElement, selection: ReaderSelection): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let isPressed = false

  const read = () => {
    const pieces = nativePieces(root)
    const known = selection.selected.peek()
    if (pieces.length === 0) {
      if (known?.isNative) selection.clearIfAny()
    } else if (!known || !areSamePieces(known.pieces, pieces)) selection.select({ pieces, isNative: true, held: null })
  }
  const press = ({ pointerType }: PointerEvent) => {
    isPressed = pointerType === 'mouse'
  }
  const release = () => {
    if (isPressed) read()
    isPressed = false
  }
  // What can be done with the words is offered once the mouse has let go.
  const change = () => {
    if (!isPressed || getSelection()?.isCollapsed) read()
  }
  const copy = (event: ClipboardEvent) => {
    const text = readerSelectedText(nativePieces(root))
    if (text === '') return
    event.clipboardData?.setData('text/plain', text)
    event.preventDefault()
  }

  document.addEventListener('selectionchange', change, { signal })
  document.addEventListener('pointerdown', press, { capture: true, signal })
  document.addEventListener('pointerup', release, { capture: true, signal })
  root.addEventListener('copy', copy, { signal })
  return () => listeners.abort()
}

function nativePieces(root: HTMLElement): readonly SelectedPiece[] {
  const native = getSelection()
  if (!native || native.isCollapsed) return []
  const range = native.getRangeAt(0)
  if (!range.intersectsNode(root)) return []
  return selectableTextsIn(root).flatMap((text) => {
    const { element } = text.laidOut
    // A drag beyond the last line reaches into the next page, which waits out of sight.
    const isSelected = range.intersectsNode(element) && !element.closest('[inert]')
    const part = isSelected ? partIn(range, text) : null
    return part && part.start < part.end ? [selectedPiece(text, part.start, part.end)] : []
  })
}

/** The browser may name any element as an end of its selection; the text's own nodes tell where that is in the text. */
function partIn(range: Range, { laidOut, content }: SelectableText) {
  const offsets: number[] = []
  const nodes = document.createTreeWalker(laidOut.element, NodeFilter.SHOW_TEXT)
  while (nodes.nextNode()) {
    const node = nodes.currentNode as Text
    if (!range.intersectsNode(node)) continue
    const from = node === range.startContainer ? range.startOffset : 0
    const to = node === range.endContainer ? range.endOffset : node.length
    // The joiners that keep boxes on a line are no part of the text, and have no offset.
    offsets.push(...[from, to].flatMap((offset) => laidOut.offsetOf(node, offset) ?? []))
  }
  const inContent = (offset: number) => Math.min(offset, content.length)
  return offsets.length > 0 ? { start: inContent(Math.min(...offsets)), end: inContent(Math.max(...offsets)) } : null
}

import type { BrowserText } from '../layout/browser-text'
import { isInlineBox } from '../layout/text-paragraph'
import type { ReaderTextSlice } from '../values/text-page'

/** Text on a page that a reader can select. Offsets count in it as it is drawn. */
export interface SelectableText extends TextOrigin {
  readonly laidOut: BrowserText
  /** Without what stands behind the last word. */
  readonly content: string
}

interface TextOrigin {
  /** Where a paragraph's running text stands in its chapter. */
  readonly slice?: ReaderTextSlice
  /** All of the text of which this one is a line or another part, for a block that keeps the form of its source. */
  readonly blockText?: string
}

const selectable = new WeakMap<Element, SelectableText>()

/** Lets the words of a text that is being shown be selected. */
export function makeSelectable(laidOut: BrowserText, { slice, blockText }: TextOrigin = {}): void {
  const { element, paragraph } = laidOut
  const content = slice?.text ?? paragraph.pieces.map((piece) => (isInlineBox(piece) ? '\ufffc' : piece.text)).join('')
  selectable.set(element, { laidOut, content, slice, blockText })
  element.dataset.selectable = ''
}

/** In reading order. */
export const selectableTextsIn = (root: Element): readonly SelectableText[] =>
  Array.from(root.querySelectorAll('[data-selectable]')).flatMap((element) => selectable.get(element) ?? [])

/** The page on which something stands: the element that holds the texts of one chapter. */
export const pageAround = (element: Element): HTMLElement | null => element.closest<HTMLElement>('[data-chapter]')

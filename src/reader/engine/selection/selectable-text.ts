import type { BrowserText } from '../layout/browser-text'
import type { DrawnText } from '../layout/text-audience'
import type { ReaderTextSlice } from '../values/text-page'

/** Text on a page that a reader can select. Offsets count in its content, as it is drawn. */
export type SelectableText = RunningText | OtherText

interface RunningText {
  readonly laidOut: BrowserText
  /** Without what stands behind the last word. */
  readonly content: string
  /** Where the text stands in its chapter. */
  readonly slice: ReaderTextSlice
  readonly blockText?: undefined
}

/** A heading, or a part of a block that keeps the form of its source. */
interface OtherText {
  readonly laidOut: DrawnText
  readonly content: string
  readonly slice?: undefined
  /** All of the block's text. */
  readonly blockText?: string
}

const selectable = new WeakMap<Element, SelectableText>()

/** Lets the words of a text that is being shown be selected. */
export function makeSelectable(text: SelectableText): void {
  const { element } = text.laidOut
  selectable.set(element, text)
  element.dataset.selectable = ''
}

/** In reading order. */
export const selectableTextsIn = (root: Element): readonly SelectableText[] =>
  Array.from(root.querySelectorAll('[data-selectable]')).flatMap((element) => selectable.get(element) ?? [])

/** The page on which something stands: the element that holds the texts of one chapter. */
export const pageAround = (element: Element): HTMLElement | null => element.closest<HTMLElement>('[data-chapter]')

import { createContext } from 'preact'
import type { LaidOutText, TextLine } from './text-layout'

/** Text on the screen. Its places count in `content`; boxes are measured from the element's top left corner. */
export interface DrawnText extends Pick<LaidOutText, 'boxes' | 'caret' | 'offsetAt'> {
  readonly element: HTMLElement
  readonly content: string
  readonly lines: readonly Pick<TextLine, 'top' | 'height'>[]
  /** The offset of a place that the browser names, such as an end of its selection; null outside the text. */
  offsetOf(node: Node, nodeOffset: number): number | null
}

/** Is handed every text that is typeset within it, when it is shown. */
export const TextAudience = createContext<((text: DrawnText) => void) | null>(null)

import type { ReaderHighlight } from '../../../api/reader/highlight'
import type { ReaderExplainMark } from '../values/explain-mark'

/**
 * What the sheet of a highlight works through; whoever keeps the highlights makes it. The first four read signals, so
 * that an open sheet follows every change. The changes are of the whole group that one selection made, and throw a
 * `Failure` when they fail.
 */
export interface ReaderHighlightSheetHost {
  /** See `findReaderHighlight`. */
  readonly highlightById: (id: string) => ReaderHighlight | null
  readonly groupText: (highlight: ReaderHighlight) => string
  readonly groupNote: (highlight: ReaderHighlight) => string
  /** The reader's own explanation of some of the same words. */
  readonly overlappingExplanation?: (highlight: ReaderHighlight) => ReaderExplainMark | null
  readonly updateColor: (highlight: ReaderHighlight, colorKey: string) => Promise<unknown>
  readonly updateNote: (highlight: ReaderHighlight, note: string) => Promise<unknown>
  readonly delete: (highlight: ReaderHighlight) => Promise<unknown>
  readonly share?: (highlight: ReaderHighlight, text: string, anchor: DOMRect) => Promise<unknown>
}

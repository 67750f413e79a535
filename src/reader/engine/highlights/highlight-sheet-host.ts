import type { Signal } from '@preact/signals'
import type { ReaderHighlight } from '../../../api/reader/highlight'
import type { Sent } from '../../../net/sent'
import type { ReaderExplainMark } from '../values/explain-mark'

/**
 * What the sheet of a highlight works through; whoever keeps the highlights makes it. The first four read signals, so
 * that an open sheet follows every change. The changes are of the whole group that one selection made.
 */
export interface ReaderHighlightSheetHost {
  /** See `findReaderHighlight`. */
  readonly highlightById: (id: string) => ReaderHighlight | null
  readonly groupText: (highlight: ReaderHighlight) => string
  readonly groupNote: (highlight: ReaderHighlight) => string
  /** The reader's own explanation of some of the same words. */
  readonly overlappingExplanation?: (highlight: ReaderHighlight) => ReaderExplainMark | null
  /** What the reader is writing on it; empty while that is what the highlight has already. */
  readonly noteDraft: (highlight: ReaderHighlight) => Signal<string>
  readonly updateColor: (highlight: ReaderHighlight, colorKey: string) => Promise<Sent<unknown>>
  readonly updateNote: (highlight: ReaderHighlight, note: string) => Promise<Sent<unknown>>
  readonly delete: (highlight: ReaderHighlight) => Promise<Sent<unknown>>
  readonly share?: (highlight: ReaderHighlight, text: string, anchor: DOMRect) => Promise<unknown>
}

import { jsonMap, jsonString, jsonTrimmedOrNull } from '../../../core/json'
import { ReaderTextRange } from './text-range'

/** A note on culture or a mention inside the text, shown as a card. */
export interface ReaderInlineAnnotation extends ReaderTextRange {
  readonly surfaceText: string
  readonly label: string
  readonly nodeKey: string
  readonly sourceText: string | null
  readonly summary: string
  /** The paragraph's text was replaced: the note belongs to the paragraph as a whole and always shows as a card. */
  readonly rangeDetached: boolean
}

export const ReaderInlineAnnotation = {
  fromJson(json: unknown): ReaderInlineAnnotation {
    const map = jsonMap(json)
    const surfaceText = jsonString(map, 'surface_text')
    return {
      ...ReaderTextRange.fromJson(map),
      surfaceText,
      label: jsonString(map, 'label') || surfaceText,
      nodeKey: jsonString(map, 'node_key'),
      sourceText: jsonTrimmedOrNull(map, 'source_text'),
      summary: jsonString(map, 'summary'),
      rangeDetached: false,
    }
  },

  /** The wording of the source, where it says more than the label. */
  sourceCounterpart: (note: ReaderInlineAnnotation): string | null =>
    note.sourceText === note.label ? null : note.sourceText,
}

import { type Json, jsonInt } from '../../../core/json'

/** A mark's place in a chapter: [startOffset, endOffset) in UTF-16 units of one paragraph's body. */
export interface ReaderTextRange {
  readonly paragraphIndex: number
  readonly startOffset: number
  readonly endOffset: number
  /** Whether the server sent a place at all; missing numbers read as 0. */
  readonly hasRange: boolean
}

export const ReaderTextRange = {
  fromJson: (map: Json): ReaderTextRange => ({
    paragraphIndex: jsonInt(map, 'paragraph_index'),
    startOffset: jsonInt(map, 'start_offset'),
    endOffset: jsonInt(map, 'end_offset'),
    hasRange: map.paragraph_index != null && map.start_offset != null && map.end_offset != null,
  }),

  isValid: (range: ReaderTextRange): boolean =>
    range.hasRange && range.paragraphIndex >= 0 && range.startOffset >= 0 && range.startOffset < range.endOffset,
}

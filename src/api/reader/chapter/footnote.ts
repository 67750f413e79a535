import { type Json, jsonInt, jsonIntOrNull, jsonList, jsonMap, jsonString, jsonTrimmedOrNull } from '../../../core/json'
import { ReaderInlineStyleSpan } from './inline-style-span'

export interface ReaderFootnote {
  readonly footnoteNo: number
  readonly paragraphIndex: number
  readonly marker: string
  readonly body: string
  /** Where the note's call mark stands in its paragraph; without both, the note belongs to the paragraph as a whole. */
  readonly startOffset: number | null
  readonly endOffset: number | null
  readonly locale: string | null
  readonly sourceRole: string | null
  readonly placement: string | null
  readonly endnoteOrder: number | null
  readonly inlineStyles: readonly ReaderInlineStyleSpan[]
}

export const ReaderFootnote = {
  fromJson(json: unknown): ReaderFootnote {
    const map = jsonMap(json)
    const body = jsonString(map, 'body')
    return {
      footnoteNo: jsonInt(map, 'footnote_no'),
      paragraphIndex: map.paragraph_index == null ? -1 : jsonInt(map, 'paragraph_index'),
      marker: jsonString(map, 'marker').trim(),
      body,
      startOffset: jsonIntOrNull(map, 'start_offset'),
      endOffset: jsonIntOrNull(map, 'end_offset'),
      locale: jsonTrimmedOrNull(map, 'locale'),
      sourceRole: jsonTrimmedOrNull(map, 'source_role'),
      placement: jsonTrimmedOrNull(map, 'placement'),
      endnoteOrder: jsonIntOrNull(map, 'endnote_order'),
      inlineStyles: ReaderInlineStyleSpan.listFor(map, body),
    }
  },

  displayMarker: (note: ReaderFootnote): string => note.marker || String(note.footnoteNo),

  isEndnote: (note: ReaderFootnote): boolean => note.placement === 'endnote',

  isValid: (note: ReaderFootnote): boolean =>
    note.footnoteNo > 0 && note.paragraphIndex >= 0 && note.body.trim() !== '',

  /** The note for a paragraph whose text was replaced, where its call mark can no longer be placed by offset. */
  detachInlineRange(note: ReaderFootnote): ReaderFootnote {
    const { startOffset, endOffset } = note
    if (startOffset === null || endOffset === null || startOffset < 0 || startOffset >= endOffset) return note
    return { ...note, startOffset: null, endOffset: null }
  },
}

/** The chapter's footnotes in reading order, without those that have no number, place or text. */
export const parseReaderFootnotes = (map: Json, key: string): readonly ReaderFootnote[] =>
  jsonList(map, key, ReaderFootnote.fromJson)
    .filter(ReaderFootnote.isValid)
    .sort((a, b) => a.paragraphIndex - b.paragraphIndex || a.footnoteNo - b.footnoteNo)

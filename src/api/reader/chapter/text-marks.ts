import { type Json, jsonString } from '../../../core/json'
import {
  type Field,
  int,
  intOrNull,
  list,
  type ModelOf,
  model,
  text,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
} from '../../../core/model'
import { inlineStylesOfBody } from './inline-style-span'

const range = {
  paragraphIndex: int('paragraph_index'),
  startOffset: int('start_offset'),
  endOffset: int('end_offset'),
  /** Whether the server sent a place at all; missing numbers read as 0. */
  hasRange: (map: Json) => map.paragraph_index != null && map.start_offset != null && map.end_offset != null,
}
const TextRange = model(range)

/** A mark's place in a chapter: [startOffset, endOffset) in UTF-16 units of one paragraph's body. */
export interface ReaderTextRange extends ModelOf<typeof TextRange> {}

const isPlace = ({ hasRange, paragraphIndex, startOffset, endOffset }: ReaderTextRange) =>
  hasRange && paragraphIndex >= 0 && startOffset >= 0 && startOffset < endOffset

const marked = {
  ...range,
  surfaceText: text('surface_text'),
  label: (map: Json) => jsonString(map, 'label') || jsonString(map, 'surface_text'),
  sourceText: trimmedOrNull('source_text'),
}

/** A note on culture or a mention inside the text, shown as a card. */
export const ReaderInlineAnnotation = model(
  {
    ...marked,
    nodeKey: text('node_key'),
    summary: text('summary'),
    /** The paragraph's text was replaced: the note belongs to the paragraph as a whole and always shows as a card. */
    rangeDetached: (): boolean => false,
  },
  {
    /** The wording of the source, where it says more than the label. */
    sourceCounterpart: ({ sourceText, label }) => (sourceText === label ? null : sourceText),
  },
)
export interface ReaderInlineAnnotation extends ModelOf<typeof ReaderInlineAnnotation> {}

export const readerInlineAnnotations = list('inline_annotations', ReaderInlineAnnotation, isPlace)

interface Term {
  readonly surfaceText: string
  readonly label: string
  readonly sourceText: string | null
}

const displayTitle = ({ surfaceText, label }: Term) => surfaceText || label

/** The term in the source language, where that tells the reader something the title doesn't. */
const sourceCounterpart = (term: Term) =>
  [term.sourceText, term.label].find((words) => words && words !== displayTitle(term)) ?? null

/** A glossary term where it occurs in the text. */
export const ReaderTermMark = model(
  { ...marked, nodeId: text('node_id'), targetText: trimmedOrNull('target_text'), notes: trimmedTexts('notes') },
  {
    displayTitle,
    sourceCounterpart,
    targetCounterpart: (term) =>
      [displayTitle(term), sourceCounterpart(term), term.sourceText].includes(term.targetText) ? null : term.targetText,
  },
)
export interface ReaderTermMark extends ModelOf<typeof ReaderTermMark> {}

export const readerTermMarks = list(
  'term_marks',
  ReaderTermMark,
  (term) => isPlace(term) && term.displayTitle.trim() !== '',
)

export const ReaderFootnote = model(
  {
    footnoteNo: int('footnote_no'),
    paragraphIndex: (map) => (map.paragraph_index == null ? -1 : int('paragraph_index')(map)),
    marker: trimmed('marker'),
    body: text('body'),
    /** Where the note's call mark stands in its paragraph; without both, the note belongs to the paragraph as a whole. */
    startOffset: intOrNull('start_offset'),
    endOffset: intOrNull('end_offset'),
    locale: trimmedOrNull('locale'),
    sourceRole: trimmedOrNull('source_role'),
    placement: trimmedOrNull('placement'),
    endnoteOrder: intOrNull('endnote_order'),
    inlineStyles: inlineStylesOfBody,
  },
  {
    displayMarker: ({ marker, footnoteNo }) => marker || String(footnoteNo),
    isEndnote: ({ placement }) => placement === 'endnote',
  },
)
export interface ReaderFootnote extends ModelOf<typeof ReaderFootnote> {}

/** In reading order, without those that have no number, place or text. */
export const readerFootnotes: Field<readonly ReaderFootnote[]> = (map) =>
  list(
    'footnotes',
    ReaderFootnote,
    ({ footnoteNo, paragraphIndex, body }) => footnoteNo > 0 && paragraphIndex >= 0 && body.trim() !== '',
  )(map).toSorted((a, b) => a.paragraphIndex - b.paragraphIndex || a.footnoteNo - b.footnoteNo)

/** The note for a paragraph whose text was replaced, where its call mark can no longer be placed by offset. */
export function detachedFootnote(note: ReaderFootnote): ReaderFootnote {
  const { startOffset, endOffset } = note
  if (startOffset === null || endOffset === null || startOffset < 0 || startOffset >= endOffset) return note
  return { ...note, startOffset: null, endOffset: null }
}

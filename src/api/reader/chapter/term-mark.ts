/*
 * Reads a glossary term's mark and works out which wordings to show with it. The title comes
 * first, and each counterpart is left out where it would repeat a wording already shown. Nothing
 * is stored for this: the counterparts are derived from displayTitle on each call.
 */
import { jsonMap, jsonString, jsonTrimmedOrNull, jsonTrimmedStringList } from '../../../core/json'
import { ReaderTextRange } from './text-range'

/** A glossary term where it occurs in the text. */
export interface ReaderTermMark extends ReaderTextRange {
  readonly nodeId: string
  readonly surfaceText: string
  readonly label: string
  readonly sourceText: string | null
  readonly targetText: string | null
  readonly notes: readonly string[]
}

export const ReaderTermMark = {
  fromJson(json: unknown): ReaderTermMark {
    const map = jsonMap(json)
    const surfaceText = jsonString(map, 'surface_text')
    return {
      ...ReaderTextRange.fromJson(map),
      nodeId: jsonString(map, 'node_id'),
      surfaceText,
      label: jsonString(map, 'label') || surfaceText,
      sourceText: jsonTrimmedOrNull(map, 'source_text'),
      targetText: jsonTrimmedOrNull(map, 'target_text'),
      notes: jsonTrimmedStringList(map, 'notes'),
    }
  },

  displayTitle: (mark: ReaderTermMark): string => mark.surfaceText || mark.label,

  /** The term in the source language, where that tells the reader something the title doesn't. */
  sourceCounterpart(mark: ReaderTermMark): string | null {
    const title = ReaderTermMark.displayTitle(mark)
    // The label gets its turn when the source text is missing or equals the title: title 'A',
    // source text 'A' and label 'B' give 'B'.
    return [mark.sourceText, mark.label].find((text) => text && text !== title) ?? null
  },

  // A translation equal to the title or to the source wording gives null, as does a missing one.
  targetCounterpart(mark: ReaderTermMark): string | null {
    const known = [ReaderTermMark.displayTitle(mark), ReaderTermMark.sourceCounterpart(mark), mark.sourceText]
    return known.includes(mark.targetText) ? null : mark.targetText
  },

  isValid: (mark: ReaderTermMark): boolean =>
    ReaderTextRange.isValid(mark) && ReaderTermMark.displayTitle(mark).trim() !== '',
}

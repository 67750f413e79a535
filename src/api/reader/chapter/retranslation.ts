import { jsonInt, jsonIntOrNull, jsonList, jsonMap, jsonString, jsonText } from '../../../core/json'
import type { ReaderChapterResponse } from './chapter-response'

/** A range of paragraphs for which the reader adopted another translation. */
export interface ReaderRetranslationSelection {
  readonly variantId: string
  readonly paragraphStart: number
  /** Inclusive. */
  readonly paragraphEnd: number
  readonly paragraphs: readonly string[]
}

export const ReaderRetranslationSelection = {
  fromJson(json: unknown): ReaderRetranslationSelection {
    const map = jsonMap(json)
    return {
      variantId: jsonString(map, 'variant_id'),
      paragraphStart: jsonInt(map, 'paragraph_start'),
      paragraphEnd: jsonInt(map, 'paragraph_end'),
      // An empty text keeps its place: the texts belong to the paragraphs one by one.
      paragraphs: Array.isArray(map.paragraphs) ? map.paragraphs.map((text) => jsonText(text) ?? '') : [],
    }
  },
}

/** What the reader adopted in a chapter, and the chapter as it was before. */
export interface ReaderChapterRetranslations {
  readonly base: ReaderChapterResponse
  readonly selections: readonly ReaderRetranslationSelection[]
}

export const ReaderChapterRetranslations = {
  at: (retranslations: ReaderChapterRetranslations, paragraphIndex: number): ReaderRetranslationSelection | null =>
    retranslations.selections.find(
      (selection) => selection.paragraphStart <= paragraphIndex && paragraphIndex <= selection.paragraphEnd,
    ) ?? null,
}

/** The server's list of what was adopted, and the version of the source text it belongs to. */
export interface ReaderRetranslationChapterVariants {
  readonly sourceVersion: number | null
  readonly selections: readonly ReaderRetranslationSelection[]
}

export const ReaderRetranslationChapterVariants = {
  fromJson(json: unknown): ReaderRetranslationChapterVariants {
    const map = jsonMap(json)
    return {
      sourceVersion: jsonIntOrNull(map, 'source_version'),
      selections: jsonList(map, 'selections', ReaderRetranslationSelection.fromJson),
    }
  },
}

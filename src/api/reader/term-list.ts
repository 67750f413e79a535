/*
 * Turns an answer of unknown shape into a list of terms without failing on wrong types within it:
 * a wrong text becomes empty, a wrong list becomes an empty list.
 */
import { isJsonObject, jsonMap } from '../../core/json'

/** A name or term of a work, with its translation. */
export interface ReaderTermItem {
  readonly label: string
  /** The forms in which it occurs in the text. */
  readonly surfaces: readonly string[]
  readonly targetText: string
  readonly notes: readonly string[]
}

export const ReaderTermItem = {
  fromJson(json: unknown): ReaderTermItem {
    const map = jsonMap(json)
    return {
      label: textIn(map.label),
      surfaces: textsIn(map.surfaces),
      targetText: textIn(map.target_text),
      notes: textsIn(map.notes),
    }
  },
}

export interface ReaderTermListResponse {
  readonly terms: readonly ReaderTermItem[]
}

export const ReaderTermListResponse = {
  fromJson(json: unknown): ReaderTermListResponse {
    const { terms } = jsonMap(json)
    // Entries that are not objects are dropped, but an object without usable fields stays, as a
    // term with empty texts.
    return { terms: Array.isArray(terms) ? terms.filter(isJsonObject).map(ReaderTermItem.fromJson) : [] }
  },
}

const textIn = (value: unknown): string => (typeof value === 'string' ? value : '')

/**
 * Trims only to test for blanks: `[' ', ' Ka', 5]` gives `[' Ka']`, with its space.
 */
const textsIn = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((text): text is string => textIn(text).trim() !== '') : []

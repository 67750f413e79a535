import { type Json, jsonIntOrNull, jsonString, jsonTrimmedOrNull } from '../../core/json'

/** A place in a chapter that is found again in later versions of its text. */
export interface ReaderBookmarkPosition {
  readonly paragraphId: string
  readonly paragraphIndex: number
  /** Characters of the paragraph before it. */
  readonly offset: number
  readonly sourceLocale: string
  /** The words before and behind it. */
  readonly textPrefix: string
  readonly textSuffix: string
  readonly paragraphContentHash: string | null
  readonly projectionId: string | null
  readonly sourceVersion: number | null
}

export const ReaderBookmarkPosition = {
  fromJsonOrNull(map: Json): ReaderBookmarkPosition | null {
    const paragraphId = jsonTrimmedOrNull(map, 'paragraph_id')
    const paragraphIndex = jsonIntOrNull(map, 'paragraph_index')
    const offset = jsonIntOrNull(map, 'offset')
    const sourceLocale = jsonTrimmedOrNull(map, 'source_locale')
    if (paragraphId === null || sourceLocale === null || paragraphIndex === null || offset === null) return null
    if (paragraphIndex < 0 || offset < 0) return null
    return {
      paragraphId,
      paragraphIndex,
      offset,
      sourceLocale,
      textPrefix: jsonString(map, 'text_prefix'),
      textSuffix: jsonString(map, 'text_suffix'),
      paragraphContentHash: jsonTrimmedOrNull(map, 'paragraph_content_hash'),
      projectionId: jsonTrimmedOrNull(map, 'projection_id'),
      sourceVersion: jsonIntOrNull(map, 'source_version'),
    }
  },

  toJson(position: ReaderBookmarkPosition): Json {
    const entries = {
      paragraph_id: position.paragraphId,
      paragraph_index: position.paragraphIndex,
      offset: position.offset,
      source_locale: position.sourceLocale,
      text_prefix: position.textPrefix || null,
      text_suffix: position.textSuffix || null,
      paragraph_content_hash: position.paragraphContentHash,
      projection_id: position.projectionId,
      source_version: position.sourceVersion,
    }
    return Object.fromEntries(Object.entries(entries).filter(([, value]) => value !== null))
  },
}

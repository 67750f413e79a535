import { jsonDoubleOrNull, jsonInt, jsonMap, jsonStringOrNull } from '../../../core/json'

/** How far the free preview reaches: a number of "chapters" or of "characters". */
export interface ReaderTrialBoundary {
  readonly mode: string | null
  readonly value: number | null
}

/** Where the free preview ends inside a chapter. */
export interface ReaderTrialEndAnchor {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly charEndOffset: number | null
}

/** Where reading goes on after the preview, possibly in a translated text. */
export interface ReaderTrialNextAnchor {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly charOffset: number
  readonly sourceParagraphLength: number | null
  readonly translatedCharOffset: number | null
  readonly translatedLocale: string | null
}

export interface ReaderChapterTrial {
  readonly inTrial: boolean
  readonly trialRatio: number | null
  readonly trialChapterLimit: number
  readonly currentChapterNo: number
  readonly totalChapters: number
}

export interface ReaderChapterEntitlement {
  /** The server's word as it came, to be compared with the chapter's own access status. */
  readonly accessStatus: string | null
}

// A place in a text that is nearly right would open the wrong words: these anchors take exact values or none.
const integerFrom = (min: number, value: unknown): number | null =>
  Number.isSafeInteger(value) && (value as number) >= min ? (value as number) : null

const textOrNull = (value: unknown): string | null => (typeof value === 'string' && value !== '' ? value : null)

export const ReaderTrialBoundary = {
  fromJson(json: unknown): ReaderTrialBoundary {
    const map = jsonMap(json)
    return { mode: textOrNull(map.mode), value: integerFrom(0, map.value) }
  },
}

export const ReaderTrialEndAnchor = {
  fromJsonOrNull(json: unknown): ReaderTrialEndAnchor | null {
    const map = jsonMap(json)
    const chapterId = textOrNull(map.chapter_id)
    const paragraphIndex = integerFrom(0, map.paragraph_index)
    const offset = 'char_end_offset' in map ? map.char_end_offset : map.char_offset
    const charEndOffset = integerFrom(0, offset)
    const isOffsetSound = offset == null || charEndOffset !== null
    if (chapterId === null || paragraphIndex === null || !isOffsetSound) return null
    return { chapterId, paragraphIndex, charEndOffset }
  },
}

export const ReaderTrialNextAnchor = {
  fromJsonOrNull(json: unknown): ReaderTrialNextAnchor | null {
    const map = jsonMap(json)
    const chapterId = textOrNull(map.chapter_id)
    const paragraphIndex = integerFrom(0, map.paragraph_index)
    const charOffset = integerFrom(0, map.char_offset)
    if (chapterId === null || paragraphIndex === null || charOffset === null) return null
    return {
      chapterId,
      paragraphIndex,
      charOffset,
      sourceParagraphLength: integerFrom(1, map.source_paragraph_length),
      translatedCharOffset: integerFrom(0, map.translated_char_offset),
      translatedLocale: textOrNull(map.translated_locale),
    }
  },
}

export const ReaderChapterTrial = {
  fromJson(json: unknown): ReaderChapterTrial {
    const map = jsonMap(json)
    return {
      inTrial: map.in_trial === true,
      trialRatio: jsonDoubleOrNull(map, 'trial_ratio'),
      trialChapterLimit: jsonInt(map, 'trial_chapter_limit'),
      currentChapterNo: jsonInt(map, 'current_chapter_no'),
      totalChapters: jsonInt(map, 'total_chapters'),
    }
  },
}

export const ReaderChapterEntitlement = {
  fromJson: (json: unknown): ReaderChapterEntitlement => ({
    accessStatus: jsonStringOrNull(jsonMap(json), 'access_status'),
  }),
}

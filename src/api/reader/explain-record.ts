import { jsonDateTime, jsonIntOrNull, jsonMap, jsonString, jsonTrimmedOrNull } from '../../core/json'

/** An explanation of a passage, from startOffset in its first paragraph to endOffset in its last. */
export interface ReaderExplainRecord {
  readonly requestId: string
  readonly paragraphStart: number
  readonly paragraphEnd: number
  readonly startOffset: number
  readonly endOffset: number
  readonly selectedText: string
  readonly explanation: string
  readonly explainLocale: string | null
  readonly createdAt: Date | null
  readonly mine: boolean
  readonly canDelete: boolean
}

export const ReaderExplainRecord = {
  /** None for a record without a text or without a passage it could belong to. */
  fromJsonOrNull(json: unknown): ReaderExplainRecord | null {
    const map = jsonMap(json)
    const requestId = jsonTrimmedOrNull(map, 'request_id')
    const explanation = jsonTrimmedOrNull(map, 'explanation')
    if (requestId === null || explanation === null) return null
    const paragraphStart = jsonIntOrNull(map, 'paragraph_start') ?? -1
    const paragraphEnd = jsonIntOrNull(map, 'paragraph_end') ?? -1
    const startOffset = jsonIntOrNull(map, 'start_offset') ?? -1
    const endOffset = jsonIntOrNull(map, 'end_offset') ?? -1
    if (paragraphStart < 0 || paragraphEnd < paragraphStart || startOffset < 0 || endOffset < 0) return null
    if (paragraphStart === paragraphEnd && startOffset >= endOffset) return null
    return {
      requestId,
      paragraphStart,
      paragraphEnd,
      startOffset,
      endOffset,
      selectedText: jsonString(map, 'selected_text'),
      explanation,
      explainLocale: jsonTrimmedOrNull(map, 'explain_locale'),
      createdAt: jsonDateTime(map, 'created_at'),
      mine: map.mine === true,
      canDelete: map.can_delete === true,
    }
  },
}

/** What a reader can report about an explanation. */
export const ReaderExplainProblem = {
  wrong: 'wrong',
  irrelevant: 'irrelevant',
  spoiler: 'spoiler',
  other: 'other',
} as const
export type ReaderExplainProblem = (typeof ReaderExplainProblem)[keyof typeof ReaderExplainProblem]

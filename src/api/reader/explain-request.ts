import type { Json } from '../../core/json'

export interface ReaderExplainParagraph {
  readonly paragraphIndex: number
  /** Lets the server see whether the text has changed. Empty where the text came without one. */
  readonly contentHash: string
}

interface ExplainedPassage {
  readonly paragraphs: readonly ReaderExplainParagraph[]
  /** In the first paragraph. */
  readonly startOffset: number
  /** In the last one. */
  readonly endOffset: number
  readonly selectedText: string
}

export type ReaderTextMode = 'source' | 'translation'

/** A passage of a chapter to be explained. */
export interface ReaderExplainRequest extends ExplainedPassage {
  readonly workId: string | null
  readonly chapterId: string
  readonly locale: string
  readonly mode: ReaderTextMode
  /** Asked from the text on the home page. */
  readonly isHomePreview?: boolean
  /** Asked for a marked term, and not for words that the reader selected. */
  readonly isTermMark?: boolean
}

/** A passage of a book of the reader's own. */
export interface PersonalLibraryExplainRequest extends ExplainedPassage {
  readonly bookId: string
  readonly unitId: string
}

export type AnyExplainRequest = ReaderExplainRequest | PersonalLibraryExplainRequest

export const isPersonalExplainRequest = (request: AnyExplainRequest): request is PersonalLibraryExplainRequest =>
  'bookId' in request

export const ReaderExplainRequest = {
  /** Names the passage: an explanation of it can be shown again. */
  selectionKey(request: AnyExplainRequest): string {
    const { paragraphs, startOffset, endOffset } = request
    const place = isPersonalExplainRequest(request)
      ? ['personal', request.bookId, request.unitId]
      : [request.chapterId, request.mode, request.locale]
    const passage = paragraphs.map(({ paragraphIndex, contentHash }) => `${paragraphIndex}:${contentHash}`)
    return [...place, ...passage, startOffset, endOffset].join('|')
  },

  toJson(request: AnyExplainRequest, clientRequestId: string): Json {
    const { paragraphs, startOffset, endOffset, selectedText } = request
    const passage = {
      paragraphs: paragraphs.map(({ paragraphIndex, contentHash }) => ({
        paragraph_index: paragraphIndex,
        content_hash: contentHash,
      })),
      start_offset: startOffset,
      end_offset: endOffset,
      selected_text: selectedText,
    }
    if (isPersonalExplainRequest(request)) return { client_request_id: clientRequestId, ...passage }
    return {
      client_request_id: clientRequestId,
      work_id: request.workId,
      chapter_id: request.chapterId,
      locale: request.locale,
      mode: request.mode,
      ...(request.isHomePreview && { surface: 'home_preview' }),
      ...(request.isTermMark && { origin: 'term_mark' }),
      ...passage,
    }
  },
}

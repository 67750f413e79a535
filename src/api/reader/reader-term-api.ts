import { type Field, type ModelOf, model, objects } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import type { ReaderTermMark } from './chapter/text-marks'

const exactText =
  (key: string): Field<string> =>
  ({ [key]: value }) =>
    typeof value === 'string' ? value : ''

const exactTexts =
  (key: string): Field<readonly string[]> =>
  ({ [key]: value }) =>
    Array.isArray(value) ? value.filter((item) => typeof item === 'string' && item.trim() !== '') : []

/** A name or term of a work, with its translation. */
const TermItem = model({
  label: exactText('label'),
  /** The forms in which it occurs in the text. */
  surfaces: exactTexts('surfaces'),
  targetText: exactText('target_text'),
  notes: exactTexts('notes'),
})
export interface ReaderTermItem extends ModelOf<typeof TermItem> {}

export const ReaderTermListResponse = model({ terms: objects('terms', TermItem) })
export interface ReaderTermListResponse extends ModelOf<typeof ReaderTermListResponse> {}

/** What may be wrong with a marked term. */
export const readerTermProblems = [
  'wrong_translation',
  'boundary_or_invalid',
  'wrong_explanation',
  'spoiler',
  'other',
] as const
export type ReaderTermProblem = (typeof readerTermProblems)[number]

export interface ReaderTermFeedback {
  readonly mark: ReaderTermMark
  readonly reason: ReaderTermProblem
  readonly note: string
  readonly chapterId: string
  readonly locale: string | null
  /** Whether the reader has the original before them. */
  readonly mode: 'source' | 'translation' | null
  /** What the reader was told about the term. */
  readonly explanation: string | null
}

/** The names and terms of a work. */
export class ReaderTermApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'not_found',
    'term_feedback_invalid',
    'feedback_ticket_idempotency_conflict',
    'rate_limited',
    'rights_not_available',
  ])

  /** Those that the reader has met so far, by the place that the server has of them. */
  list = (workId: string, locale: string | null) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/terms`, ReaderTermListResponse, {
      authMode: 'optionalToken',
      queryParameters: { locale },
    })

  submitFeedback = (workId: string, feedback: ReaderTermFeedback, idempotencyKey: string) =>
    this.write('POST', apiPath`/api/v1/reader/works/${workId}/term-feedback`, () => undefined, {
      data: bodyOf(feedback),
      headers: { 'Idempotency-Key': idempotencyKey },
    })
}

function bodyOf({ mark, reason, chapterId, locale, mode, note, explanation }: ReaderTermFeedback) {
  const optional = {
    chapter_id: chapterId,
    locale,
    mode,
    note,
    surface_text: mark.surfaceText,
    source_text: mark.sourceText,
    target_text: mark.targetText,
    explanation_snapshot: explanation,
  }
  const given = Object.entries(optional).map(([name, text]) => [name, text?.trim()])
  return {
    node_id: mark.nodeId,
    reason,
    paragraph_index: mark.paragraphIndex,
    start_offset: mark.startOffset,
    end_offset: mark.endOffset,
    ...Object.fromEntries(given.filter(([, text]) => text)),
  }
}

export const readerTermApi = service('ReaderTermApi', () => new ReaderTermApi(find(httpUtil)))

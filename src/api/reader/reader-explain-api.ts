import { jsonIntOrNull } from '../../core/json'
import { flag, int, type ModelOf, model, objectOrNull, text, trimmedOrNull, word } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { type ReaderExplainProblem, readerExplainRecords } from './explain-record'
import { type AnyExplainRequest, isPersonalExplainRequest, ReaderExplainRequest } from './explain-request'

const Quota = model({ dailyFreeUses: int('daily_free_uses', -1), usedToday: int('used_today', -1) })
export interface ReaderExplainQuota extends ModelOf<typeof Quota> {}

/** How an explanation fares that the server works on. */
export const ReaderExplanation = model({
  requestId: text('request_id'),
  status: word('status', ['queued', 'running', 'ready', 'failed'], null),
  explanation: trimmedOrNull('explanation'),
  explainLocale: trimmedOrNull('explain_locale'),
  pollAfterMs: (map) => Math.max(jsonIntOrNull(map, 'poll_after_ms') ?? 0, 0) || 800,
  errorCode: trimmedOrNull('error_code'),
  quota: objectOrNull('quota', Quota, ({ dailyFreeUses, usedToday }) => dailyFreeUses >= 0 && usedToday >= 0),
  canDelete: flag('can_delete'),
})
export interface ReaderExplanation extends ModelOf<typeof ReaderExplanation> {}

export interface ReaderExplainFeedback {
  readonly isHelpful: boolean
  readonly problem: ReaderExplainProblem | null
  readonly text: string | null
}

/** Explanations of passages, in works and in books of the reader's own. */
export class ReaderExplainApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'idempotency_key_reused',
    'explain_content_changed',
    'explain_selection_invalid',
    'explain_quota_exceeded',
    'explain_unavailable',
    'explain_not_ready',
    'explain_feedback_invalid',
    'explain_request_not_found',
    'explain_delete_forbidden',
    'personal_library_book_not_found',
    'personal_library_unit_not_found',
    'personal_library_disabled',
    'rate_limited',
    'rights_not_available',
  ])

  /** The same id makes nothing twice. */
  create = (request: AnyExplainRequest, clientRequestId: string) =>
    this.write(
      'POST',
      isPersonalExplainRequest(request)
        ? apiPath`/api/v1/reader/library/books/${request.bookId}/units/${request.unitId}/explanations`
        : '/api/v1/reader/explanations',
      ReaderExplanation,
      { data: ReaderExplainRequest.toJson(request, clientRequestId) },
    )

  get = (requestId: string, isPersonal: boolean) => this.read(pathOf(requestId, isPersonal), ReaderExplanation)

  delete = (requestId: string, isPersonal: boolean) => this.write('DELETE', pathOf(requestId, isPersonal))

  feedback = (requestId: string, isPersonal: boolean, { isHelpful, problem, text: words }: ReaderExplainFeedback) =>
    this.write('PUT', `${pathOf(requestId, isPersonal)}/feedback`, null, {
      data: { verdict: isHelpful ? 'helpful' : 'problem', reason: problem, text: words },
    })

  chapterRecords = (chapterId: string, locale: string, mode: string) =>
    this.read(apiPath`/api/v1/reader/chapters/${chapterId}/explanations`, readerExplainRecords, {
      authMode: 'optionalToken',
      queryParameters: { locale, mode },
    })

  personalUnitRecords = (bookId: string, unitId: string) =>
    this.read(apiPath`/api/v1/reader/library/books/${bookId}/units/${unitId}/explanations`, readerExplainRecords)
}

const pathOf = (requestId: string, isPersonal: boolean) =>
  isPersonal
    ? apiPath`/api/v1/reader/library/explanations/${requestId}`
    : apiPath`/api/v1/reader/explanations/${requestId}`

export const readerExplainApi = service('ReaderExplainApi', () => new ReaderExplainApi(find(httpUtil)))

import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ContentReport, type ReportReason } from './content-report'
import type { SafetyTarget } from './safety-target'

export interface FeedbackTicket {
  readonly body: string
  readonly category: string
  readonly contactEmail: string
  /** Kept while the form is unchanged, so that a repeated send makes no second ticket. */
  readonly idempotencyKey: string
}

/** Reports, blocks, and words to the service itself. */
export class ReaderSafetyApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'not_found',
    'forbidden',
    'conflict',
    'rate_limited',
  ])

  report(target: SafetyTarget, reason: ReportReason, details: string): Promise<ContentReport> {
    const data = {
      target_type: target.type,
      target_id: target.targetId,
      reason_code: reason,
      details: details.trim() || undefined,
    }
    return this.write('POST', '/api/v1/reader/reports', ContentReport, { data })
  }

  reports = () =>
    this.readData('/api/v1/reader/reports', (data) => strictList(data).map((item) => ContentReport(asMap(item))))

  blockedUsers = () => this.readData('/api/v1/reader/blocked-users', readBlockedUsers)

  async setBlocked(userId: string, blocked: boolean): Promise<void> {
    await this.write(blocked ? 'PUT' : 'DELETE', apiPath`/api/v1/reader/blocked-users/${userId}`, (answer) => {
      if (answer.user_id !== userId || answer.blocked !== blocked) throw invalidResponse()
    })
  }

  submitFeedback({ body, category, contactEmail, idempotencyKey }: FeedbackTicket): Promise<void> {
    const data = { category, body, contact_email: contactEmail || undefined }
    const headers = { 'Idempotency-Key': idempotencyKey }
    return this.write('POST', '/api/v1/reader/feedback-tickets', null, { data, headers })
  }
}

export const readerSafetyApi = service('ReaderSafetyApi', () => new ReaderSafetyApi(find(httpUtil)))

function strictList(data: unknown): readonly unknown[] {
  if (!Array.isArray(data)) throw invalidResponse()
  return data
}

const readBlockedUsers = (data: unknown) =>
  strictList(data).map((item) => {
    const { user_id, blocked } = asMap(item)
    if (typeof user_id !== 'string' || blocked !== true) throw invalidResponse()
    return user_id
  })

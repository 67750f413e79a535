import { jsonString } from '../../core/json'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { AuthorPayoutRequest, AuthorRevenueSummary } from './author-revenue'
import {
  AuthorChapter,
  AuthorCoinPricing,
  type AuthorSerializationStatus,
  AuthorWork,
  AuthorWorkDetail,
  CatalogClassificationJob,
} from './author-work'
import { AuthorWorkStats } from './author-work-stats'
import { WorkAssetApi } from './work-asset-api'

/** What is left out stays as it is. */
export interface AuthorWorkChanges {
  readonly title?: string
  readonly creatorSummary?: string
  readonly sourceLocale?: string
  readonly serializationStatus?: AuthorSerializationStatus
  readonly chapterPriceCoins?: number
}

export interface NewChapter {
  readonly title: string
  readonly body: string
  readonly headerAssetId: string | null
}

/** What an author has brought onto the platform. */
export class AuthorWorkApi extends WorkAssetApi {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'asset_not_found',
    'asset_unavailable',
    'trial_configuration_invalid',
    'author_work_update_not_allowed',
    'idempotency_key_invalid',
    'idempotency_key_reused',
    'not_found',
  ])

  list = () => this.readList('/api/v1/author/works', AuthorWork)

  detail = (workId: string) => this.read(apiPath`/api/v1/author/works/${workId}`, AuthorWorkDetail)

  revenueSummary = () => this.read('/api/v1/author/revenue/summary', AuthorRevenueSummary)

  payoutRequests = () => this.readList('/api/v1/author/revenue/payout-requests', AuthorPayoutRequest)

  stats = (workId: string) => this.read(apiPath`/api/v1/author/works/${workId}/stats`, AuthorWorkStats)

  /** Refused with 409 when somebody has changed the work since that version. */
  updateWork = (workId: string, expectedVersion: number, changes: AuthorWorkChanges) =>
    this.write('PATCH', apiPath`/api/v1/author/works/${workId}`, AuthorWork, {
      data: {
        title: changes.title,
        creator_summary: changes.creatorSummary,
        source_locale: changes.sourceLocale,
        expected_version: expectedVersion,
        serialization_status: changes.serializationStatus,
        chapter_price_coins: changes.chapterPriceCoins,
      },
    })

  archive = (workId: string) => this.write('POST', apiPath`/api/v1/author/works/${workId}/archive`)

  deleteWork = (workId: string) => this.write('DELETE', apiPath`/api/v1/author/works/${workId}`)

  resubmitForPublication = (workId: string): Promise<void> =>
    this.write('POST', apiPath`/api/v1/author/works/${workId}/submit`, (map) => {
      if (jsonString(map, 'work_id') !== workId) throw invalidResponse()
    })

  /** With one of the two prices. */
  setCoinPricing = (workId: string, { chapterPriceCoins, workUnlockPriceCoins }: AuthorCoinPricing) =>
    this.write('PUT', apiPath`/api/v1/author/works/${workId}/coin-pricing`, AuthorCoinPricing, {
      data: {
        chapter_price_coins: chapterPriceCoins ?? undefined,
        work_unlock_price_coins: workUnlockPriceCoins ?? undefined,
      },
    })

  appendChapter = (workId: string, { title, body, headerAssetId }: NewChapter, idempotencyKey: string) =>
    this.write('POST', apiPath`/api/v1/author/works/${workId}/chapters`, AuthorChapter, {
      data: { body, title: title || undefined, header_asset_id: headerAssetId ?? undefined },
      headers: { 'Idempotency-Key': idempotencyKey },
    })

  deleteChapter = (workId: string, chapterId: string) =>
    this.write('DELETE', apiPath`/api/v1/author/works/${workId}/chapters/${chapterId}`)

  reorderChapters = (workId: string, chapterIds: readonly string[], expectedVersion: number) =>
    this.write('PUT', apiPath`/api/v1/author/works/${workId}/chapters/order`, null, {
      data: { chapter_ids: chapterIds, expected_version: expectedVersion },
    })

  classificationLatest = (workId: string) =>
    this.read(apiPath`/api/v1/author/works/${workId}/classification-jobs/latest`, CatalogClassificationJob)

  startClassification = (workId: string, sourceFingerprint: string, idempotencyKey: string) =>
    this.write('POST', apiPath`/api/v1/author/works/${workId}/classification-jobs`, CatalogClassificationJob, {
      data: { expected_source_fingerprint: sourceFingerprint },
      headers: { 'Idempotency-Key': idempotencyKey },
    })
}

export const authorWorkApi = service('AuthorWorkApi', () => new AuthorWorkApi(find(httpUtil)))

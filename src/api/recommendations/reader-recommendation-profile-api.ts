import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { ReaderPrivacySettings } from './reader-privacy-settings'

const path = '/api/v1/reader/privacy-settings'
const readSettings = (data: unknown) => ReaderPrivacySettings.fromJson(asMap(data))

/** What recommendations may know of the reader. */
export class ReaderRecommendationProfileApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'not_found',
    'recommendation_tag_invalid',
    'rights_not_available',
    'personalization_requires_adult',
    'personalization_notice_required',
  ])

  privacySettings(): Promise<ReaderPrivacySettings> {
    return this.request((http) => http.get(path), readSettings)
  }

  /** Acknowledges a notice with it when its version is given. */
  setPersonalization(enabled: boolean, noticeVersion?: string): Promise<ReaderPrivacySettings> {
    const data = {
      personalized_recommendation_enabled: enabled,
      notice_acknowledged_version: noticeVersion || undefined,
    }
    return this.request((http) => http.put(path, { data }), readSettings)
  }
}

export const readerRecommendationProfileApi = service(
  'ReaderRecommendationProfileApi',
  () => new ReaderRecommendationProfileApi(find(httpUtil)),
)

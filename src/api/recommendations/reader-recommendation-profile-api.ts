import { flag, type ModelOf, model, text, word } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'

const enabled = flag('personalized_recommendation_enabled')

export const ReaderPrivacySettings = model({
  /** Whether recommendations follow the reader's taste at the moment. */
  personalizationEnabled: enabled,
  /** What the reader has chosen. */
  personalizationSwitch: (map) => {
    const choice = map.personalized_recommendation_switch
    return typeof choice === 'boolean' ? choice : enabled(map)
  },
  /** Why recommendations are not made to the reader's taste although the reader may want them to be. */
  personalizationBlockedReason: word(
    'personalized_recommendation_blocked_reason',
    ['age_unknown', 'minor', 'notice_pending'],
    null,
  ),
  /** The notice that the reader has still to acknowledge; empty when there is none. */
  personalizationNoticeVersion: text('personalization_notice_version'),
})
export interface ReaderPrivacySettings extends ModelOf<typeof ReaderPrivacySettings> {}

const path = '/api/v1/reader/privacy-settings'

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

  privacySettings = (): Promise<ReaderPrivacySettings> => this.read(path, ReaderPrivacySettings).ask()

  /** Acknowledges a notice with it when its version is given. */
  setPersonalization(enabled: boolean, noticeVersion?: string): Promise<ReaderPrivacySettings> {
    const data = {
      personalized_recommendation_enabled: enabled,
      notice_acknowledged_version: noticeVersion || undefined,
    }
    return this.write('PUT', path, ReaderPrivacySettings, { data })
  }

  /** Recommends a work no more. */
  dismissWork = (workId: string) => this.write('PUT', workPath(workId))
  restoreDismissedWork = (workId: string) => this.write('DELETE', workPath(workId))

  /** False where the server doesn't know the booklist: only the device can remember then. */
  dismissCollection = (collectionId: string): Promise<boolean> =>
    isKnown(this.write('PUT', collectionPath(collectionId)))
  restoreDismissedCollection = async (collectionId: string): Promise<void> =>
    void (await isKnown(this.write('DELETE', collectionPath(collectionId))))
}

const workPath = (id: string) => apiPath`/api/v1/reader/dismissed-works/${id}`
const collectionPath = (id: string) => apiPath`/api/v1/reader/dismissed-collections/${id}`

async function isKnown(change: Promise<void>): Promise<boolean> {
  try {
    await change
    return true
  } catch (thrown) {
    if (thrown instanceof BackendApiError && thrown.httpStatus === 404) return false
    throw thrown
  }
}

export const readerRecommendationProfileApi = service(
  'ReaderRecommendationProfileApi',
  () => new ReaderRecommendationProfileApi(find(httpUtil)),
)

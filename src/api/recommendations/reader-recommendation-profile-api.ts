import { type Field, flag, int, list, type ModelOf, model, text, word } from '../../core/model'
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

const label: Field<string> = (map) => text('label')(map).trim() || text('key')(map)

/** What the reader has said they like or don't. */
const PreferenceTag = model({ key: text('key'), label, action: word('action', ['like', 'dislike'], null) })

/** What the server takes from somebody's reading. A muted one is left out of recommendations. */
const InferredTag = model({ key: text('key'), label, muted: flag('muted') })
export interface ReaderInferredTag extends ModelOf<typeof InferredTag> {}

const hasKey = ({ key }: { readonly key: string }) => key !== ''
const inferredTags = list('inferred_tags', InferredTag, hasKey)
const mutedTags = list('muted_tags', InferredTag, hasKey)

export const ReaderRecommendationProfile = model({
  /** Counts the changes of `preferences`. */
  preferenceRevision: int('preference_revision'),
  preferences: list('explicit_preferences', PreferenceTag, (tag) => hasKey(tag) && tag.action !== null),
  /** Muted ones stay, so that they can be heard again. */
  inferred: (map): readonly ReaderInferredTag[] => {
    const inferred = inferredTags(map)
    const others = mutedTags(map).filter(({ key }) => !inferred.some((tag) => tag.key === key))
    return [...inferred, ...others.map((tag) => ({ ...tag, muted: true }))]
  },
})
export interface ReaderRecommendationProfile extends ModelOf<typeof ReaderRecommendationProfile> {}

const path = '/api/v1/reader/privacy-settings'
const profilePath = '/api/v1/reader/recommendation-profile'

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

  profile = (): Promise<ReaderRecommendationProfile> => this.read(profilePath, ReaderRecommendationProfile).ask()

  setTagMuted = (key: string, isMuted: boolean) =>
    this.write(isMuted ? 'PUT' : 'DELETE', `${profilePath}/muted-tags/${apiPath`${key}`}`, ReaderRecommendationProfile)

  privacySettings = (): Promise<ReaderPrivacySettings> => this.read(path, ReaderPrivacySettings).ask()

  /** Acknowledges a notice with it when its version is given. */
  setPersonalization(enabled: boolean, noticeVersion?: string): Promise<ReaderPrivacySettings> {
    const data = {
      personalized_recommendation_enabled: enabled,
      notice_acknowledged_version: noticeVersion || undefined,
    }
    // A notice is shown once: who leaves right after it must not have acknowledged it in vain.
    return this.write('PUT', path, ReaderPrivacySettings, { data, keepalive: true })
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
    if (thrown instanceof BackendApiError && thrown.isGone) return false
    throw thrown
  }
}

export const readerRecommendationProfileApi = service(
  'ReaderRecommendationProfileApi',
  () => new ReaderRecommendationProfileApi(find(httpUtil)),
)

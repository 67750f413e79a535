import { isJsonObject, type Json, jsonString, jsonTrimmed, jsonTrimmedOrNull } from '../../core/json'
import { date, type Field, intOrNull, type ModelOf, model, trimmedOrNull } from '../../core/model'

/** Somebody named on a work's page: its author on the platform, or who first wished for it. */
export interface WorkAttributionUser {
  readonly userId: string
  readonly displayName: string
  readonly avatarUrl: string | null
  readonly following: boolean
  readonly isSelf: boolean
}

const user =
  (key: string): Field<WorkAttributionUser | null> =>
  (map) => {
    const json = map[key]
    if (!isJsonObject(json) || jsonString(json, 'user_id') === '') return null
    return {
      userId: jsonString(json, 'user_id'),
      displayName: jsonString(json, 'display_name'),
      avatarUrl: jsonTrimmedOrNull(json, 'avatar_url'),
      following: json.following === true,
      isSelf: json.is_self === true,
    }
  }

/** Only who agreed to be named is. */
export function firstWisher(map: Json): WorkAttributionUser | null {
  const json = map.first_wisher
  if (!isJsonObject(json) || ('is_public' in json && json.is_public !== true)) return null
  if (typeof json.user_id !== 'string' || typeof json.display_name !== 'string') return null
  const [userId, displayName] = [json.user_id.trim(), json.display_name.trim()]
  if (userId === '' || displayName === '') return null
  return { userId, displayName, avatarUrl: jsonTrimmedOrNull(json, 'avatar_url'), following: false, isSelf: false }
}

/** Where a work comes from, and who is responsible for it here. */
export const WorkAttribution = model(
  {
    originalAuthor: (map) => jsonString(map, 'original_author'),
    kind: (map) => jsonTrimmed(map, 'kind') || 'reprint',
    sourceNote: trimmedOrNull('source_note'),
    sourcePlatform: trimmedOrNull('source_platform'),
    sourceUrl: trimmedOrNull('source_url'),
    sourceYear: intOrNull('source_year'),
    recommender: user('recommender'),
    recommendedAt: date('recommended_at'),
    claimed: (map) => map.claim_status === 'claimed',
    claimedAt: date('claimed_at'),
    claimedAuthor: user('claimed_author'),
    authorMessage: trimmedOrNull('author_message'),
    /** What became of the reader's own claim. */
    myClaimStatus: trimmedOrNull('my_claim_status'),
  },
  {
    isPublicDomain: ({ kind }) => kind === 'public_domain',
    hasPendingClaim: ({ myClaimStatus }) => myClaimStatus === 'pending',
    sourceUri: ({ sourceUrl }) => webAddress(sourceUrl),
  },
)
export interface WorkAttribution extends ModelOf<typeof WorkAttribution> {}

function webAddress(text: string | null): string | null {
  if (!text || !/^https?:\/\//i.test(text) || !URL.canParse(text)) return null
  return new URL(text).href
}

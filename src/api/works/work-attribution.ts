import { isJsonObject, type Json, jsonTrimmed } from '../../core/json'
import { date, flag, intOrNull, type ModelOf, model, objectOrNull, text, trimmedOrNull } from '../../core/model'

const User = model({
  userId: text('user_id'),
  displayName: text('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
  following: flag('following'),
  isSelf: flag('is_self'),
})
/** Somebody named on a work's page: its author on the platform, or who first wished for it. */
export interface WorkAttributionUser extends ModelOf<typeof User> {}

const user = (key: string) => objectOrNull(key, User, ({ userId }) => userId !== '')

/** Only who agreed to be named is. */
export function firstWisher(map: Json): WorkAttributionUser | null {
  const json = map.first_wisher
  if (!isJsonObject(json) || ('is_public' in json && json.is_public !== true)) return null
  if (typeof json.user_id !== 'string' || typeof json.display_name !== 'string') return null
  const { avatar_url } = json
  const wisher = User({ user_id: json.user_id.trim(), display_name: json.display_name.trim(), avatar_url })
  return wisher.userId && wisher.displayName ? wisher : null
}

/** Where a work comes from, and who is responsible for it here. */
export const WorkAttribution = model(
  {
    originalAuthor: text('original_author'),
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

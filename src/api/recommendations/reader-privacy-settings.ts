import { type Json, jsonString, jsonWord } from '../../core/json'

/** Why recommendations are not made to the reader's taste although the reader may want them to be. */
export const PersonalizationBlockedReason = {
  ageUnknown: 'age_unknown',
  minor: 'minor',
  noticePending: 'notice_pending',
} as const
export type PersonalizationBlockedReason =
  (typeof PersonalizationBlockedReason)[keyof typeof PersonalizationBlockedReason]

export interface ReaderPrivacySettings {
  /** Whether recommendations follow the reader's taste at the moment. */
  readonly personalizationEnabled: boolean
  /** What the reader has chosen. */
  readonly personalizationSwitch: boolean
  readonly personalizationBlockedReason: PersonalizationBlockedReason | null
  /** The notice that the reader has still to acknowledge; empty when there is none. */
  readonly personalizationNoticeVersion: string
}

export const ReaderPrivacySettings = {
  fromJson(json: Json): ReaderPrivacySettings {
    const enabled = json.personalized_recommendation_enabled === true
    const choice = json.personalized_recommendation_switch
    return {
      personalizationEnabled: enabled,
      personalizationSwitch: typeof choice === 'boolean' ? choice : enabled,
      personalizationBlockedReason: jsonWord(
        json,
        'personalized_recommendation_blocked_reason',
        PersonalizationBlockedReason,
        null,
      ),
      personalizationNoticeVersion: jsonString(json, 'personalization_notice_version'),
    }
  },
}

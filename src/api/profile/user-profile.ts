import { parseIsoDate } from '../../core/iso-date'
import { type Json, jsonLooseWord, jsonObjectOrNull, jsonString, jsonTrimmed, jsonTrimmedOrNull } from '../../core/json'
import { UserProfileChangeRequest } from './user-profile-change-request'

export const ProfileGender = {
  female: 'female',
  male: 'male',
  nonBinary: 'non_binary',
  preferNotToSay: 'unspecified',
  unknown: '',
} as const
export type ProfileGender = (typeof ProfileGender)[keyof typeof ProfileGender]

/** What the signed-in reader may change about themselves. */
export interface UserProfile {
  readonly userId: string
  readonly accountName: string
  readonly email: string
  readonly displayName: string
  readonly avatarUrl: string | null
  readonly bio: string
  readonly defaultLocale: string
  /** Of the app's texts; empty until the reader chose one. */
  readonly interfaceLocale: string
  /** In which works are read. */
  readonly contentLocale: string
  readonly regionCode: string
  readonly timezone: string
  /** Midnight of the day, local time. */
  readonly birthDate: Date | null
  readonly gender: ProfileGender
  /** As the server said it, for a word that this client does not know. */
  readonly genderText: string
  readonly pendingChangeRequest: UserProfileChangeRequest | null
}

export const UserProfile = {
  fromJson: (json: Json): UserProfile => ({
    userId: jsonString(json, 'user_id'),
    accountName: jsonString(json, 'account_name'),
    email: jsonString(json, 'email'),
    displayName: jsonString(json, 'display_name'),
    avatarUrl: jsonTrimmedOrNull(json, 'avatar_url'),
    bio: jsonString(json, 'bio'),
    defaultLocale: jsonTrimmed(json, 'default_locale'),
    interfaceLocale: jsonTrimmed(json, 'interface_locale'),
    contentLocale: jsonTrimmed(json, 'content_locale'),
    regionCode: jsonTrimmed(json, 'region_code').toUpperCase(),
    timezone: jsonTrimmed(json, 'timezone'),
    birthDate: dayOf(jsonTrimmed(json, 'birth_date')),
    gender: jsonLooseWord(json, 'gender', ProfileGender, ProfileGender.unknown),
    genderText: jsonTrimmed(json, 'gender'),
    pendingChangeRequest: jsonObjectOrNull(json, 'pending_change_request', UserProfileChangeRequest.fromJson),
  }),
}

/** A birthday is the same day everywhere, whatever zone its text names. */
const dayOf = (text: string) => parseIsoDate(text) && parseIsoDate(text.slice(0, 10))

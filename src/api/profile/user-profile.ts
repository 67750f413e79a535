import { parseIsoDate } from '../../core/iso-date'
import { jsonTrimmed } from '../../core/json'
import {
  looseWord,
  type ModelOf,
  model,
  objectOrNull,
  text,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
} from '../../core/model'

export const ProfileGender = {
  female: 'female',
  male: 'male',
  nonBinary: 'non_binary',
  preferNotToSay: 'unspecified',
  unknown: '',
} as const
export type ProfileGender = (typeof ProfileGender)[keyof typeof ProfileGender]

export const UserProfileChangeStatus = {
  pendingReview: 'pending_review',
  approved: 'approved',
  rejected: 'rejected',
  cancelled: 'cancelled',
  unknown: '',
} as const
export type UserProfileChangeStatus = (typeof UserProfileChangeStatus)[keyof typeof UserProfileChangeStatus]

/** A change of what others see of the reader, which somebody looks at first. */
export const UserProfileChangeRequest = model({
  status: looseWord('status', UserProfileChangeStatus, ''),
  changeFields: trimmedTexts('change_fields'),
  requestedDisplayName: text('requested_display_name'),
  requestedBio: text('requested_bio'),
  requestedAvatarUrl: trimmedOrNull('requested_avatar_url'),
  rejectionReason: text('rejection_reason'),
})
export interface UserProfileChangeRequest extends ModelOf<typeof UserProfileChangeRequest> {}

/** What the signed-in reader may change about themselves. */
export const UserProfile = model({
  userId: text('user_id'),
  accountName: text('account_name'),
  email: text('email'),
  displayName: text('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
  bio: text('bio'),
  defaultLocale: trimmed('default_locale'),
  /** Of the app's texts; empty until the reader chose one. */
  interfaceLocale: trimmed('interface_locale'),
  /** In which works are read. */
  contentLocale: trimmed('content_locale'),
  regionCode: (map) => jsonTrimmed(map, 'region_code').toUpperCase(),
  timezone: trimmed('timezone'),
  /** Midnight of the day, local time. */
  birthDate: (map) => dayOf(jsonTrimmed(map, 'birth_date')),
  gender: looseWord('gender', ProfileGender, ''),
  /** As the server said it, for a word that this client doesn't know. */
  genderText: trimmed('gender'),
  pendingChangeRequest: objectOrNull('pending_change_request', UserProfileChangeRequest),
})
export interface UserProfile extends ModelOf<typeof UserProfile> {}

export const UserProfileAvatarUpload = model({
  publicUrl: trimmedOrNull('public_url'),
  /** Set when somebody looks at the picture before others see it. */
  changeRequest: objectOrNull('change_request', UserProfileChangeRequest),
})
export interface UserProfileAvatarUpload extends ModelOf<typeof UserProfileAvatarUpload> {}

/** A birthday is the same day everywhere, whatever zone its text names. */
const dayOf = (text: string) => parseIsoDate(text) && parseIsoDate(text.slice(0, 10))

import { type Json, jsonLooseWord, jsonString, jsonTrimmedOrNull, jsonTrimmedStringList } from '../../core/json'

export const UserProfileChangeStatus = {
  pendingReview: 'pending_review',
  approved: 'approved',
  rejected: 'rejected',
  cancelled: 'cancelled',
  unknown: '',
} as const
export type UserProfileChangeStatus = (typeof UserProfileChangeStatus)[keyof typeof UserProfileChangeStatus]

/** A change of what others see of the reader, which somebody looks at first. */
export interface UserProfileChangeRequest {
  readonly status: UserProfileChangeStatus
  readonly changeFields: readonly string[]
  readonly requestedDisplayName: string
  readonly requestedBio: string
  readonly requestedAvatarUrl: string | null
  readonly rejectionReason: string
}

export const UserProfileChangeRequest = {
  fromJson: (json: Json): UserProfileChangeRequest => ({
    status: jsonLooseWord(json, 'status', UserProfileChangeStatus, UserProfileChangeStatus.unknown),
    changeFields: jsonTrimmedStringList(json, 'change_fields'),
    requestedDisplayName: jsonString(json, 'requested_display_name'),
    requestedBio: jsonString(json, 'requested_bio'),
    requestedAvatarUrl: jsonTrimmedOrNull(json, 'requested_avatar_url'),
    rejectionReason: jsonString(json, 'rejection_reason'),
  }),
}

import { type Json, jsonObjectOrNull, jsonTrimmedOrNull } from '../../core/json'
import { UserProfileChangeRequest } from './user-profile-change-request'

export interface UserProfileAvatarUpload {
  readonly publicUrl: string | null
  /** Set when somebody looks at the picture before others see it. */
  readonly changeRequest: UserProfileChangeRequest | null
}

export const UserProfileAvatarUpload = {
  fromJson: (json: Json): UserProfileAvatarUpload => ({
    publicUrl: jsonTrimmedOrNull(json, 'public_url'),
    changeRequest: jsonObjectOrNull(json, 'change_request', UserProfileChangeRequest.fromJson),
  }),
}

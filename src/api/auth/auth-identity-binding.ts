import { type Json, jsonTrimmed } from '../../core/json'

/** An e-mail address or a provider's account by which the account can be reached. */
export interface AuthIdentityBinding {
  readonly identityId: string
  readonly identityType: string
  readonly provider: string
  /** As it may be shown. */
  readonly displayIdentifier: string
  readonly status: string
}

export const AuthIdentityBinding = {
  fromJson: (json: Json): AuthIdentityBinding => ({
    identityId: jsonTrimmed(json, 'identity_id'),
    identityType: jsonTrimmed(json, 'identity_type'),
    provider: jsonTrimmed(json, 'provider'),
    displayIdentifier: jsonTrimmed(json, 'display_identifier'),
    status: jsonTrimmed(json, 'status'),
  }),
}

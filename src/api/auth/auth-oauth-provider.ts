import { type Json, jsonTrimmed } from '../../core/json'

/** Somebody else's account that may be used to sign in. */
export interface AuthOAuthProvider {
  /** "google" or "apple". */
  readonly provider: string
  readonly enabled: boolean
}

export const AuthOAuthProvider = {
  fromJson: (json: Json): AuthOAuthProvider => ({
    provider: jsonTrimmed(json, 'provider'),
    enabled: json.enabled === true,
  }),
}

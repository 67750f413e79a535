import { type Json, jsonInt, jsonTrimmed } from '../../core/json'

export interface AuthVerificationCodeDelivery {
  /** Until when no other code may be asked for; 0 or less when one may at once. */
  readonly retryAfterSeconds: number
}

export const AuthVerificationCodeDelivery = {
  fromJson: (json: Json): AuthVerificationCodeDelivery => ({ retryAfterSeconds: jsonInt(json, 'retry_after_seconds') }),
}

export interface AuthPasswordResetDelivery {
  /** Over which the code went out; empty when it did not. */
  readonly channel: string
}

export const AuthPasswordResetDelivery = {
  fromJson: (json: Json): AuthPasswordResetDelivery => ({ channel: jsonTrimmed(json, 'channel') }),
}

export interface AuthPasswordChangeResult {
  /** How many other devices were signed out by it. */
  readonly revokedSessionCount: number
}

export const AuthPasswordChangeResult = {
  fromJson: (json: Json): AuthPasswordChangeResult => ({ revokedSessionCount: jsonInt(json, 'revoked_session_count') }),
}

export interface AgeBandUpdateResult {
  /** The account may not be used at this age. */
  readonly accountRestricted: boolean
}

export const AgeBandUpdateResult = {
  fromJson: (json: Json): AgeBandUpdateResult => ({ accountRestricted: json.account_restricted === true }),
}

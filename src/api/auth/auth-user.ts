import { date, flag, int, type ModelOf, model, trimmed, trimmedTexts } from '../../core/model'
import { ageBandIn } from './age-band'

/** The signed-in account. */
export const AuthUser = model(
  {
    userId: trimmed('user_id'),
    accountName: trimmed('account_name'),
    email: trimmed('email'),
    displayName: trimmed('display_name'),
    locale: trimmed('locale'),
    defaultLocale: trimmed('default_locale'),
    accountScope: trimmed('account_scope'),
    nativeLocale: trimmed('native_locale'),
    nativeLocaleConfirmed: flag('native_locale_confirmed'),
    personalAuthorCollectionId: trimmed('personal_author_collection_id'),
    roles: trimmedTexts('roles'),
    /** None when the server does not say. */
    hasPassword: ({ has_password }) => (typeof has_password === 'boolean' ? has_password : null),
    ageBand: ageBandIn,
  },
  {
    /** By which the account proves itself when its password changes. */
    passwordIdentifier: ({ email, accountName }) => email || accountName,
  },
)
export interface AuthUser extends ModelOf<typeof AuthUser> {}

/** A device on which the account is signed in. */
export const AuthSession = model(
  {
    sessionId: trimmed('session_id'),
    status: trimmed('status'),
    isCurrent: flag('is_current'),
    createdAt: date('created_at'),
    lastSeenAt: date('last_seen_at'),
  },
  { isActive: ({ status }) => status === 'active' },
)
export interface AuthSession extends ModelOf<typeof AuthSession> {}

/** An e-mail address or a provider's account by which the account can be reached. */
export const AuthIdentityBinding = model({
  identityId: trimmed('identity_id'),
  identityType: trimmed('identity_type'),
  provider: trimmed('provider'),
  /** As it may be shown. */
  displayIdentifier: trimmed('display_identifier'),
  status: trimmed('status'),
})
export interface AuthIdentityBinding extends ModelOf<typeof AuthIdentityBinding> {}

/** Somebody else's account that may be used to sign in. */
export const AuthOAuthProvider = model({
  /** "google" or "apple". */
  provider: trimmed('provider'),
  enabled: flag('enabled'),
})
export interface AuthOAuthProvider extends ModelOf<typeof AuthOAuthProvider> {}

export const AuthVerificationCodeDelivery = model({
  /** Until when no other code may be asked for; 0 or less when one may at once. */
  retryAfterSeconds: int('retry_after_seconds'),
})
export interface AuthVerificationCodeDelivery extends ModelOf<typeof AuthVerificationCodeDelivery> {}

export const AuthPasswordResetDelivery = model({
  /** Over which the code went out; empty when it did not. */
  channel: trimmed('channel'),
})
export interface AuthPasswordResetDelivery extends ModelOf<typeof AuthPasswordResetDelivery> {}

export const AuthPasswordChangeResult = model({
  /** How many other devices were signed out by it. */
  revokedSessionCount: int('revoked_session_count'),
})
export interface AuthPasswordChangeResult extends ModelOf<typeof AuthPasswordChangeResult> {}

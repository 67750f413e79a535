/*
 * Describes what callers supply for the account requests and turns it into bodies with the
 * server's field names. LoginRequest, RegisterRequest and OAuthLoginRequest are each both a type
 * and an object whose toJson builds the body. Many optional values become undefined when empty,
 * which JSON leaves out, so the server can tell "not given" from a value. The proofs of a
 * signed-in reader go through providerCredential, which shares the Apple fields with the provider
 * sign-in.
 */
import type { AppleCredential } from '../../platform/apple-sign-in'
import { type AgeBandAnswer, ageBandFields } from './age-band'

export interface LoginRequest {
  readonly identifier: string
  readonly password?: string
  /** Everything below is sent with a code only: a code may open a new account. */
  readonly verificationCode?: string
  readonly termsAccepted?: boolean
  readonly ageBand?: AgeBandAnswer
  readonly defaultLocale?: string
  readonly nativeLocale?: string
}

export const LoginRequest = {
  toJson(request: LoginRequest) {
    const { identifier, password, verificationCode, termsAccepted, ageBand, defaultLocale, nativeLocale } = request
    // Without a code, or with an empty one, the whole group is dropped. A request with password
    // "secret" and accepted terms thus sends the identifier and the password only. With a code,
    // terms that were not accepted are left out rather than sent as false.
    const withCode = verificationCode && {
      verification_code: verificationCode,
      verification_channel: 'email',
      terms_accepted: termsAccepted || undefined,
      ...(ageBand && ageBandFields(ageBand)),
      default_locale: defaultLocale || undefined,
      native_locale: nativeLocale || undefined,
    }
    return { identifier, password: password || undefined, ...(withCode || {}) }
  },
}

export interface RegisterRequest {
  readonly email: string
  readonly password: string
  readonly verificationCode: string
  readonly displayName: string
  readonly termsAccepted: boolean
  readonly ageBand: AgeBandAnswer
  readonly defaultLocale: string
  readonly nativeLocale?: string
}

export const RegisterRequest = {
  // Unlike at sign-in, terms_accepted is sent as it stands, even when false. The display name is
  // trimmed first, so one of spaces only is left out.
  toJson(request: RegisterRequest) {
    const { email, password, verificationCode, displayName, termsAccepted, ageBand } = request
    return {
      email,
      terms_accepted: termsAccepted,
      ...ageBandFields(ageBand),
      password: password || undefined,
      ...(verificationCode && { verification_code: verificationCode, verification_channel: 'email' }),
      display_name: displayName.trim() || undefined,
      default_locale: request.defaultLocale,
      native_locale: request.nativeLocale || undefined,
    }
  },
}

export interface OAuthLoginRequest {
  readonly provider: string
  readonly idToken: string
  readonly locale: string
  /** Unset at the first try; the server asks for terms and age when it knows no such account. */
  readonly termsAccepted?: boolean
  readonly ageBand?: AgeBandAnswer
  readonly appleCredential?: AppleCredential
}

export const OAuthLoginRequest = {
  /** The provider is named by the path. */
  toJson: ({ idToken, locale, termsAccepted, ageBand, appleCredential }: OAuthLoginRequest) => ({
    id_token: idToken,
    ...(appleCredential && appleFields(appleCredential)),
    locale,
    terms_accepted: termsAccepted || undefined,
    ...(ageBand && ageBandFields(ageBand)),
  }),
}

/** How a signed-in reader proves once more to be the account's owner. */
export interface Reauthentication {
  readonly currentPassword?: string
  readonly googleIdToken?: string
  readonly appleCredential?: AppleCredential
}

export interface BindIdentityRequest extends Reauthentication {
  readonly email: string
  readonly verificationCode: string
}

/**
 * Takes no provider's credential, unlike the requests that extend Reauthentication: the proof is
 * the current password or a code.
 */
export interface ChangePasswordRequest {
  readonly identifier: string
  readonly newPassword: string
  readonly currentPassword?: string
  readonly verificationCode?: string
  readonly verificationChannel?: string
}

export interface DeleteAccountRequest extends Reauthentication {
  /** What the reader typed to confirm. */
  readonly confirmation: string
}

/**
 * Apple wins when both are given. With neither the result is an empty object, so callers can
 * spread it without a check.
 */
export function providerCredential({ googleIdToken, appleCredential }: Reauthentication) {
  if (appleCredential) {
    return { oauth_provider: 'apple', oauth_credential: appleFields(appleCredential) }
  }
  return googleIdToken ? { oauth_provider: 'google', oauth_credential: { id_token: googleIdToken } } : {}
}

/**
 * The credential holds null for what Apple did not supply. JSON would write that null out, so it
 * becomes undefined and the field disappears.
 */
const appleFields = ({ identityToken, nonce, authorizationCode, fullName }: AppleCredential) => ({
  id_token: identityToken,
  nonce,
  authorization_code: authorizationCode ?? undefined,
  full_name: fullName ?? undefined,
})

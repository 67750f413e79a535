import type { AppleCredential } from '../../platform/apple-sign-in'

export type AppleOAuthCredential = AppleCredential

/** As the server takes it. */
export const AppleOAuthCredential = {
  toJson: ({ identityToken, nonce, authorizationCode, fullName }: AppleOAuthCredential) => ({
    id_token: identityToken,
    nonce,
    authorization_code: authorizationCode ?? undefined,
    full_name: fullName ?? undefined,
  }),
}

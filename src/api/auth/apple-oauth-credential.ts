/** What Sign in with Apple vouches with. */
export interface AppleOAuthCredential {
  readonly identityToken: string
  /** The value whose digest the identity token carries; the server compares them. */
  readonly nonce: string
  /** Good for one use: with it the server can give the sign-in back when the account is deleted. */
  readonly authorizationCode: string | null
  /** Told only at the first sign-in. */
  readonly fullName: string | null
}

export const AppleOAuthCredential = {
  toJson: ({ identityToken, nonce, authorizationCode, fullName }: AppleOAuthCredential) => ({
    id_token: identityToken,
    nonce,
    authorization_code: authorizationCode ?? undefined,
    full_name: fullName ?? undefined,
  }),
}

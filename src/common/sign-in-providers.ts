import type { AuthApi } from '../api/auth/auth-api'
import type { OAuthLoginRequest } from '../api/auth/auth-requests'
import { appleSignInAvailable, prepareAppleSignIn, requestAppleCredential } from '../platform/apple-sign-in'
import { googleSignInAvailable, requestGoogleIdToken } from '../platform/google-sign-in'

export type SignInProvider = 'apple' | 'google'

/** What a provider hands out to prove who the reader is. */
type Proof = Pick<OAuthLoginRequest, 'idToken' | 'appleCredential'>

interface Provider {
  /** Whether this device can ask it. */
  readonly isAvailable: boolean
  /** Fetches what has to be there before the tap. */
  readonly prepare?: () => Promise<unknown>
  /** Null when the reader thought better of it. */
  readonly vouch: () => Promise<Proof | null>
}

export const signInProviders: Readonly<Record<SignInProvider, Provider>> = {
  apple: {
    isAvailable: appleSignInAvailable,
    prepare: prepareAppleSignIn,
    vouch: async () => {
      const appleCredential = await requestAppleCredential()
      return appleCredential && { idToken: appleCredential.identityToken, appleCredential }
    },
  },
  google: {
    isAvailable: googleSignInAvailable,
    vouch: async () => {
      const idToken = await requestGoogleIdToken()
      return idToken ? { idToken } : null
    },
  },
}

/** Those that the server trusts and this device can ask. */
export async function findSignInProviders(authApi: AuthApi): Promise<readonly SignInProvider[]> {
  const trusted = (await authApi.oauthProviders().ask())
    .filter(({ enabled }) => enabled)
    .map(({ provider }) => provider)
  return (['apple', 'google'] as const).filter((name) => signInProviders[name].isAvailable && trusted.includes(name))
}

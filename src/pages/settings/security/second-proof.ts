import type { Reauthentication } from '../../../api/auth/auth-requests'
import type { AuthIdentityBinding } from '../../../api/auth/auth-user'
import { type SignInProvider, signInProviders } from '../../../common/sign-in-providers'

const providers = ['apple', 'google'] as const

/** Those that know the account's owner and can be asked from this device. */
export const vouchingProviders = (bindings: readonly AuthIdentityBinding[]): readonly SignInProvider[] =>
  providers.filter(
    (name) =>
      signInProviders[name].isAvailable &&
      bindings.some(({ provider, status }) => provider.toLowerCase() === name && status === 'active'),
  )

/** Has the reader sign in there once more; null when they thought better of it. To be called from a tap. */
export async function proveBy(provider: SignInProvider): Promise<Reauthentication | null> {
  const proof = await signInProviders[provider].vouch()
  if (!proof) return null
  return proof.appleCredential ? { appleCredential: proof.appleCredential } : { googleIdToken: proof.idToken }
}

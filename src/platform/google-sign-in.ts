import { askInWindow, checkNonce, ProviderSignInFailure, returnAddress } from './sign-in-window'

/** Under which Google knows this deployment. */
const clientId: string | undefined = import.meta.env.VITE_GOOGLE_CLIENT_ID

export const googleSignInAvailable = Boolean(clientId)

/** Lets the reader choose a Google account. Returns Google's word for who they are; null when they thought better of it. */
export async function requestGoogleIdToken(): Promise<string | null> {
  const [state, nonce] = [crypto.randomUUID(), crypto.randomUUID()]
  const address = new URL('https://accounts.google.com/o/oauth2/v2/auth')
  address.search = new URLSearchParams({
    client_id: clientId ?? '',
    redirect_uri: returnAddress(),
    response_type: 'id_token',
    scope: 'openid email profile',
    // Nobody is signed in silently with the account of last time.
    prompt: 'select_account',
    nonce,
    state,
  }).toString()
  const answer = await askInWindow(address, state)
  const error = answer?.get('error')
  if (error && error !== 'access_denied') throw new ProviderSignInFailure(`Google answered ${error}`)
  const idToken = answer?.get('id_token') ?? null
  if (idToken !== null) checkNonce(idToken, nonce)
  return idToken
}

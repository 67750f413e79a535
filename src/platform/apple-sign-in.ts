import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { randomText } from './random-text'
import { checkNonce, ProviderSignInFailure, returnAddress } from './sign-in-window'

/** What the provider's script offers. */
interface AppleId {
  readonly auth: {
    init(options: Readonly<Record<string, unknown>>): void
    signIn(): Promise<AppleAnswer>
  }
}

interface AppleAnswer {
  readonly authorization: { readonly id_token: string; readonly code?: string; readonly state?: string }
  readonly user?: { readonly name?: { readonly firstName?: string; readonly lastName?: string } }
}

/** What Apple vouches with. */
export interface AppleCredential {
  readonly identityToken: string
  /** The value whose digest the identity token carries; the server compares them. */
  readonly nonce: string
  /** Good for one use: with it the server can give the sign-in back when the account is deleted. */
  readonly authorizationCode: string | null
  /** Told only at the first sign-in. */
  readonly fullName: string | null
}

/** Under which Apple knows this deployment. */
const serviceId: string | undefined = import.meta.env.VITE_APPLE_SERVICE_ID

export const appleSignInAvailable = Boolean(serviceId)

const script = 'https://appleid.cdn-apple.com/appleauth/static/jsapi/appleid/1/en_US/appleid.auth.js'
const cancellations: readonly unknown[] = ['popup_closed_by_user', 'user_cancelled_authorize']
let loading: Promise<AppleId> | null = null

/**
 * Fetches the provider's script, once; after a failure the next call tries again. A browser opens the provider's window
 * only right after a tap, so the script has to be there before.
 */
export function prepareAppleSignIn(): Promise<AppleId> {
  loading ??= new Promise<AppleId>((resolve, reject) => {
    const element = document.createElement('script')
    element.src = script
    element.onload = () => resolve((window as unknown as { AppleID: AppleId }).AppleID)
    element.onerror = () => {
      loading = null
      element.remove()
      reject(new ProviderSignInFailure("Apple's script did not load"))
    }
    document.head.append(element)
  })
  return loading
}

/** Lets the reader sign in with Apple. Returns Apple's word for who they are; null when they thought better of it. */
export async function requestAppleCredential(): Promise<AppleCredential | null> {
  const nonce = randomText(32)
  const nonceDigest = bytesToHex(sha256(utf8ToBytes(nonce)))
  const state = randomText(32)
  const { auth } = await prepareAppleSignIn()
  auth.init({
    clientId: serviceId,
    scope: 'name email',
    redirectURI: returnAddress(),
    usePopup: true,
    nonce: nonceDigest,
    state,
  })
  const answer = await auth.signIn().catch((thrown: { error?: unknown }) => {
    if (cancellations.includes(thrown?.error)) return null
    throw new ProviderSignInFailure(`Apple answered ${String(thrown?.error)}`)
  })
  if (!answer) return null
  const { id_token: identityToken, code, state: answeredState } = answer.authorization
  if (answeredState !== state) throw new ProviderSignInFailure('The answer belongs to another request')
  checkNonce(identityToken, nonceDigest)
  const { firstName = '', lastName = '' } = answer.user?.name ?? {}
  return {
    identityToken,
    nonce,
    authorizationCode: code ?? null,
    fullName: `${firstName} ${lastName}`.trim() || null,
  }
}

import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

export interface VouchedIdentity {
  readonly provider: string
  readonly email: string
  /** What the request for the token carried; the token is good for that request alone. */
  readonly nonce?: string
}

/** Plays those whose accounts may be used to sign in. None is offered until a test or a developer says so. */
export class IdentityProvider {
  enabled: Readonly<Record<string, boolean>> = { google: false, apple: false }
  private readonly vouched = new Map<string, VouchedIdentity>()

  issueIdToken(identity: VouchedIdentity): string {
    const claims = Buffer.from(JSON.stringify({ nonce: identity.nonce })).toString('base64url')
    const idToken = `header.${claims}.${crypto.randomUUID()}`
    this.vouched.set(idToken, { ...identity, email: identity.email.trim().toLowerCase() })
    return idToken
  }

  /** Whose token it is; none for an unknown one, for another provider's, and for one of Apple's for another request. */
  read(provider: string, idToken: string, rawNonce: string): VouchedIdentity | null {
    const identity = this.vouched.get(idToken)
    if (!identity || identity.provider !== provider || !this.enabled[provider]) return null
    const isProven = provider !== 'apple' || identity.nonce === bytesToHex(sha256(utf8ToBytes(rawNonce)))
    return isProven || identity.nonce === undefined ? identity : null
  }
}

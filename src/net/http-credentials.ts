import { isUsableAuthToken } from '../core/usable-auth-token'
import type { HttpOptions } from './http-options'

/** The token a client may send, and its one refresh at a time. */
export class HttpCredentials {
  private refreshing: Promise<boolean> | null = null

  constructor(private readonly options: HttpOptions) {}

  get hasUsableToken(): boolean {
    return isUsableAuthToken(this.storedToken, this.options.tokenExpiresAtProvider?.() ?? null)
  }

  get hasSession(): boolean {
    return this.options.hasSessionProvider?.() ?? this.hasUsableToken
  }

  /** The stored token; one that has run out is reported by `onTokenExpired` instead. */
  takeUsableToken(): string | null {
    if (this.hasUsableToken) return this.storedToken
    if (this.storedToken) this.options.onTokenExpired?.()
    return null
  }

  /** Requests that need a new token while one is being fetched wait for the same one. */
  refreshOnce(): Promise<boolean> {
    if (!this.options.refreshAccessToken) return Promise.resolve(false)
    this.refreshing ??= this.options.refreshAccessToken().finally(() => {
      this.refreshing = null
    })
    return this.refreshing
  }

  private get storedToken(): string | null {
    return this.options.tokenProvider?.() ?? null
  }
}

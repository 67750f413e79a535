import type { HttpTransport } from '../platform/http-transport'
import type { ClientRuntimeApi } from './client-runtime-api'
import type { ResponseCache } from './response-cache'

/** What a client is given by start-up. The providers are asked at each call, so they always tell the present state. */
export interface HttpOptions {
  /** Scheme and host of the server. */
  readonly baseUrl: string
  readonly transport?: HttpTransport
  readonly tokenProvider?: () => string | null
  readonly tokenExpiresAtProvider?: () => Date | null
  readonly hasSessionProvider?: () => boolean
  /** Changes with the signed-in account and with sign-out, never with a refresh of tokens. */
  readonly sessionIdentityProvider?: () => string | null
  /** Whose answers are kept. */
  readonly userIdProvider?: () => string | null
  readonly localeProvider?: () => string | null
  readonly anonymousContentLocaleProvider?: () => string | null
  readonly onTokenExpired?: () => void
  readonly onUnauthorized?: () => void
  readonly refreshAccessToken?: () => Promise<boolean>
  readonly responseCache?: ResponseCache
  readonly runtimeApi?: ClientRuntimeApi
  readonly unpublishedContractsEnabled?: boolean
}

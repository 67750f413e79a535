/*
 * Builds the HTTP client and ties it to the stored session, the current language, the response
 * cache and the runtime API. Session and language are handed over as functions, so signing in,
 * signing out or changing language needs no new client.
 */
import { AppEnvironment, buildEnvironment, isRollingTestEnvironment } from '../core/environment'
import type { LocalStorageService } from '../core/storage/local-storage-service'
import type { ClientRuntimeApi } from '../net/client-runtime-api'
import { HttpUtil } from '../net/http-util'
import type { ResponseCache } from '../net/response-cache'
import type { VarnelI18nService } from '../text/i18n-service'
import { refreshSession } from './refresh-session'
import { handleSessionExpired } from './session-expiry'

interface AppHttpParts {
  readonly baseHeaders: Readonly<Record<string, string>>
  readonly storage: LocalStorageService
  readonly i18n: VarnelI18nService
  readonly responseCache: ResponseCache
  readonly runtimeApi: ClientRuntimeApi
}

/** The client that every API class holds. It asks for tokens and languages at each call. */
export function createAppHttp({ baseHeaders, storage, i18n, responseCache, runtimeApi }: AppHttpParts): HttpUtil {
  // Read once, when the client is made; the same address also decides about the unpublished
  // contracts below.
  const baseUrl = AppEnvironment.source(buildEnvironment)
  return new HttpUtil(baseHeaders, {
    baseUrl,
    responseCache,
    runtimeApi,
    // Servers under test also offer what no published server promises yet.
    unpublishedContractsEnabled: isRollingTestEnvironment(baseUrl),
    tokenProvider: () => storage.accessToken,
    tokenExpiresAtProvider: () => storage.authExpiresAt,
    sessionIdentityProvider: () => storage.sessionIdentity,
    hasSessionProvider: () => storage.hasUsableSession,
    userIdProvider: () => storage.userId,
    // Peeking reads the signal without subscribing, so a component or effect that sends a request
    // doesn't run again when the language changes.
    localeProvider: () => i18n.localeTag.peek(),
    // A content language stored for guests goes before the language of the interface.
    anonymousContentLocaleProvider: () => storage.guestContentLocale ?? i18n.localeTag.peek(),
    onTokenExpired: () => storage.clearAccessToken(),
    onUnauthorized: () => handleSessionExpired(storage),
    refreshAccessToken: () => refreshSession(storage),
  })
}

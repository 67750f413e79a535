import { find } from '../../core/registry'
import { SecureCredentialStorageException } from '../../core/storage/credential-entry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { isUsableAuthToken } from '../../core/usable-auth-token'
import { ApiClient } from '../../net/api-client'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { HttpRequestSuperseded } from '../../net/http-failures'
import { forgetLastingAnswer } from '../../platform/lasting-request'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow } from '../../text/use-text'
import { type AuthApi, authApi } from './auth-api'
import { saveAuthTokenFrom } from './auth-token'

/**
 * Gets new tokens for the session as it was when they were missed; false when it has ended. Tabs share one session and a
 * refresh token serves once, so they take turns: who comes second finds new tokens already there.
 */
export async function refreshStoredSession(
  storage: LocalStorageService,
  { sessionIdentity, refreshToken }: Pick<LocalStorageService, 'sessionIdentity' | 'refreshToken'>,
  api = find(authApi),
): Promise<boolean> {
  if (!storage.hasStoredSession) return false
  return storage.withCredentialsLock(async () => {
    if (storage.sessionIdentity !== sessionIdentity) throw new HttpRequestSuperseded()
    const isRefreshedElsewhere = storage.refreshToken !== refreshToken && storage.hasUsableAuthToken
    return isRefreshedElsewhere || refresh(api, storage)
  })
}

async function refresh(api: AuthApi, storage: LocalStorageService): Promise<boolean> {
  const { sessionIdentity, refreshToken, userId } = storage
  if (!refreshToken || !isUsableAuthToken(refreshToken, storage.authRefreshExpiresAt)) {
    await endSession(storage)
    return false
  }
  const isCurrent = () => storage.sessionIdentity === sessionIdentity && storage.refreshToken === refreshToken
  try {
    const token = await api.refresh(refreshToken, isCurrent)
    if (!isCurrent()) throw new HttpRequestSuperseded()
    if (token.userId !== userId) throw invalidResponse()
    saveAuthTokenFrom(storage, token)
    await storage.flushSecrets()
  } catch (thrown) {
    if (!isStillWanted(thrown)) await forgetLastingAnswer()
    throw thrown
  }
  await forgetLastingAnswer()
  return true
}

/** The next page is to be told what this one has not heard or, while it was left, could not save. */
const isStillWanted = (thrown: unknown) =>
  thrown instanceof SecureCredentialStorageException || (thrown instanceof BackendApiError && thrown.isServerAway)

async function endSession(storage: LocalStorageService): Promise<void> {
  const message = textNow(VarnelErrorText).missingCredential
  ApiClient.handleSessionExpired(new BackendApiError({ httpStatus: 401, code: 'invalid_refresh_token', message }))
  if (storage.hasStoredSession) storage.clearAuthToken()
  await storage.flushSecrets()
}

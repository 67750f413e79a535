import type { AuthApi } from '../../api/auth/auth-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { ignoreFailure } from '../../platform/failure'

/**
 * Ends the session on this device at once. The server hears of it on the side, also when the page is closed meanwhile.
 * Fails when the device cannot forget the credentials.
 */
export async function signOut(authApi: AuthApi, storage: LocalStorageService): Promise<void> {
  const { refreshToken } = storage
  storage.clearAuthToken()
  storage.setTelegramExplicitLogout()
  resetAccountScopedSessions()
  if (refreshToken) void authApi.logout(refreshToken).catch(ignoreFailure)
  await storage.flushSecrets()
}

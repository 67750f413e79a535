import type { AuthApi } from '../../api/auth/auth-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { asFailure } from '../../platform/failure'

/** How long a server that says nothing is waited for, in milliseconds. */
const patience = 5000

/**
 * Ends the session on this device, whatever the server says to it. False when somebody else signed in or out meanwhile:
 * theirs is left alone. Fails when the device cannot forget the credentials.
 */
export async function signOut(authApi: AuthApi, storage: LocalStorageService): Promise<boolean> {
  const { sessionIdentity, refreshToken } = storage
  if (refreshToken) {
    const enough = new Promise((resolve) => setTimeout(resolve, patience))
    await Promise.race([authApi.logout(refreshToken).catch(asFailure), enough])
  }
  if (storage.sessionIdentity !== sessionIdentity) return false
  storage.clearAuthToken()
  storage.setTelegramExplicitLogout()
  resetAccountScopedSessions()
  await storage.flushSecrets()
  return true
}

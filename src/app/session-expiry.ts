import { resetAccountScopedSessions } from '../core/account-scope'
import type { LocalStorageService } from '../core/storage/local-storage-service'

/** Ends the stored session after the server declared it expired; the reader goes on as a guest. */
export function handleSessionExpired(storage: LocalStorageService): void {
  if (!storage.hasStoredSession) return
  const expiredUserId = storage.getString('auth.user_id') ?? undefined
  storage.clearAuthToken()
  resetAccountScopedSessions({ expiredUserId })
}

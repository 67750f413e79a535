import { continueAsGuestAfterSessionExpired } from '../common/guest/guest-navigation'
import { resetAccountScopedSessions } from '../core/account-scope'
import type { LocalStorageService } from '../core/storage/local-storage-service'
import { navigator } from '../navigation/navigator'

/** Ends the stored session after the server declared it expired; the reader goes on as a guest. */
export function handleSessionExpired(storage: LocalStorageService): void {
  if (!storage.hasStoredSession) return
  const expiredUserId = storage.userId ?? undefined
  storage.clearAuthToken()
  resetAccountScopedSessions({ expiredUserId })
  // Whoever made the failed request may be opening a page at the moment, and finishes that first.
  setTimeout(() => {
    const isMovedOn = storage.hasStoredSession || navigator.currentRoute === '/login'
    if (!isMovedOn && navigator.top.peek()) continueAsGuestAfterSessionExpired(expiredUserId)
  })
}

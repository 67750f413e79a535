import { GuestRoutes } from '../../common/guest/guest-routes'
import { findAwake } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'

const openWithoutAnything = ['/splash', '/login', '/login/password-recovery']

/** Holds every page back until the splash has decided where the reader goes, then guests from account pages. */
export const SplashBootGuard = {
  bootCompleted: false,

  /** The route to open instead, or null. */
  redirect(name: string): string | null {
    if (!SplashBootGuard.bootCompleted) return name === '/splash' ? null : '/splash'
    if (openWithoutAnything.includes(name)) return null
    const isGuest = findAwake(localStorageService)?.hasStoredSession === false
    return isGuest && !GuestRoutes.allows(name) ? '/login' : null
  },
}

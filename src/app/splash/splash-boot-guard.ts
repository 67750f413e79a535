import { type ApplicationTab, applicationTab } from '../../common/application-tab'
import { findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import type { RouteName } from '../../navigation/route'

const tabOf: { readonly [Name in RouteName]?: ApplicationTab } = {
  '/home': 'home',
  '/explore': 'explore',
  '/create-center': 'createCenter',
  '/shelf': 'shelf',
  '/profile': 'profile',
}

/** Holds every page back until the splash has decided where the reader goes, then guests from account pages. */
export const SplashBootGuard = {
  bootCompleted: false,
  /** What the app was opened with, for whoever decides what comes first. */
  startAddress: null as string | null,

  /** The route to open instead, or null. */
  redirect(name: RouteName, isOpenToGuests: boolean): RouteName | null {
    if (!SplashBootGuard.bootCompleted) return name === '/splash' ? null : '/splash'
    const isGuest = findExisting(localStorageService)?.hasStoredSession === false
    if (isGuest && !isOpenToGuests) return '/login'
    const tab = tabOf[name]
    if (!tab) return null
    // A tab's page is laid out for the shell and open once: whoever asks for it goes to the shell.
    applicationTab.value = tab
    return '/'
  },
}

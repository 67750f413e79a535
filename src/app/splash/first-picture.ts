import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { leadsAway } from './start-place'

/** Read by the script in `index.html`. */
const place = 'varnel.next-start'

/**
 * `index.html` has a picture of the first tab, to be seen before any of the app's files has come. It can't ask the storage how
 * to look, nor whether the start leads there at all: whoever leaves the app leaves word for the next start.
 */
export function prepareNextPicture(storage: LocalStorageService): void {
  // Heard at the window, after those who save something at the document.
  addEventListener('visibilitychange', () => {
    if (!document.hidden) return
    const { theme } = document.documentElement.dataset
    try {
      localStorage.setItem(place, JSON.stringify({ theme, leadsAway: leadsAway(storage) }))
    } catch {
      // Without room the next start looks as the device does.
    }
  })
}

/** The app has something to show itself. */
export const endFirstPicture = (): void => document.getElementById('first-picture')?.remove()

import { onChange } from '../../../core/on-change'
import { presentAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { navigator } from '../../../navigation/navigator'
import type { PageController } from '../../../navigation/page-controller'

/**
 * What one author writes is nothing for the next: closes a page or sheet when somebody else signs in. An author whose session
 * has ended is led to the sign-in page by the app, and back here.
 */
export function closeForOthers(page: PageController): void {
  const storage = find(localStorageService)
  const own = storage.userId
  const isElsewhere = () => presentAccount() !== '' && storage.userId !== null && storage.userId !== own
  page.onClose(onChange(isElsewhere, () => navigator.closePageOf(page)))
}

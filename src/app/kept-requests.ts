import { effect } from '@preact/signals'
import { developerLog } from '../core/developer-log'
import { presentAccount } from '../core/present-account'
import { find } from '../core/registry'
import { accountFiles } from '../core/storage/account-files'
import { localStorageService } from '../core/storage/local-storage-service'
import { Failure, ignoreFailure } from '../platform/failure'

/** By the keys of their records. `KeptRequests` and `KeptChoices` go on by themselves once they are made. */
const kinds: Readonly<Record<string, () => Promise<unknown>>> = {
  'kept.chapters': async () => find((await import('../common/authoring/chapter-appends')).chapterAppends),
  'kept.order': async () => find((await import('../common/coins/coin-purchase-service')).coinPurchaseService),
  'kept.orders': async () => find((await import('../common/coins/coin-purchase-service')).coinPurchaseService),
  'kept.tips': async () => find((await import('../common/coins/coin-tips')).coinTips),
  'kept.highlights': async () =>
    find((await import('../common/marks/reader-highlight-session')).readerHighlightSession),
  'kept.bookmarks': async () => find((await import('../common/marks/reader-bookmark-session')).readerBookmarkSession),
  'kept.shelf': async () => find((await import('../common/shelf/bookshelf-session')).bookshelfSession),
  'kept.follows': async () => find((await import('../common/users/follow-session')).followSession),
  'kept.subscriptions': async () =>
    find((await import('../common/booklists/collection-subscription-session')).collectionSubscriptionSession),
  'kept.unlocks': async () => find((await import('../common/coins/coin-unlocks')).coinUnlocks),
  'create_center.pending_summaries': async () =>
    (await import('../common/authoring/send-pending-summaries')).sendPendingSummaries(),
}

/** What the device holds for the present account is gone on with, and what it should not hold for others goes. */
export function followAccount(): void {
  effect(() => {
    presentAccount()
    goOnWithRequests()
    // Their session does so, too, but only where somebody has looked at own books since the start.
    find(accountFiles).removeFromOthers('library').catch(ignoreFailure)
  })
}

/** Goes on with what the reader has sent earlier and has no answer yet, also after the next sign-in. */
function goOnWithRequests(): void {
  const storage = find(localStorageService)
  for (const [key, wake] of Object.entries(kinds)) {
    if (storage.getString(storage.accountKey(key)) === null) continue
    wake().catch((error) => developerLog('KeptRequests', `${key}: wait for the next start`, new Failure(String(error))))
  }
}

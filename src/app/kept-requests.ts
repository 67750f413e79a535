import { effect } from '@preact/signals'
import { developerLog } from '../core/developer-log'
import { presentAccount } from '../core/present-account'
import { find } from '../core/registry'
import { localStorageService } from '../core/storage/local-storage-service'
import { Failure } from '../platform/failure'

/** By the names of their `KeptRequests` or `KeptChoices`, which go on by themselves once they are made. */
const kinds: Readonly<Record<string, () => Promise<unknown>>> = {
  chapters: async () => find((await import('../common/authoring/chapter-appends')).chapterAppends),
  order: async () => find((await import('../common/coins/coin-purchase-service')).coinPurchaseService),
  orders: async () => find((await import('../common/coins/coin-purchase-service')).coinPurchaseService),
  tips: async () => find((await import('../common/coins/coin-tips')).coinTips),
  highlights: async () => find((await import('../common/marks/reader-highlight-session')).readerHighlightSession),
  shelf: async () => find((await import('../common/shelf/bookshelf-session')).bookshelfSession),
  follows: async () => find((await import('../common/users/follow-session')).followSession),
  subscriptions: async () =>
    find((await import('../common/booklists/collection-subscription-session')).collectionSubscriptionSession),
  unlocks: async () => find((await import('../common/coins/coin-unlocks')).coinUnlocks),
}

/** Goes on with what the reader has sent earlier and has no answer yet, also after the next sign-in. */
export function followKeptRequests(): void {
  effect(() => {
    presentAccount()
    const storage = find(localStorageService)
    for (const [name, wake] of Object.entries(kinds)) {
      if (storage.getString(storage.accountKey(`kept.${name}`)) === null) continue
      wake().catch((error) =>
        developerLog('KeptRequests', `${name}: wait for the next start`, new Failure(String(error))),
      )
    }
  })
}

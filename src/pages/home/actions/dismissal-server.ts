import { readerRecommendationProfileApi } from '../../../api/recommendations/reader-recommendation-profile-api'
import { isGuest, sameAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { dismissedCollections, dismissedWorks, type HomeDismissals } from '../../../core/storage/home-dismissals'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { BackendApiError } from '../../../net/backend-api-error'
import { betterMoment } from '../../../platform/better-moment'
import { asFailure } from '../../../platform/failure'

export type Dismissible = 'work' | 'booklist'

interface Kind {
  readonly stored: HomeDismissals
  /** False when the server can't remember it. */
  readonly dismiss: (id: string) => Promise<boolean>
  readonly restore: (id: string) => Promise<void>
  /** Answers after which it is of no use to ask again. */
  readonly isSettledBy: (status: number | null) => boolean
}

/** What readers hide, on the device and with the server. */
export class DismissalServer {
  private readonly api = find(readerRecommendationProfileApi)
  private readonly storage = find(localStorageService)
  private readonly replays = new Map<string, Promise<void>>()

  readonly kinds: Readonly<Record<Dismissible, Kind>> = {
    work: {
      stored: dismissedWorks,
      dismiss: async (id) => {
        await this.api.dismissWork(id)
        return true
      },
      restore: this.api.restoreDismissedWork,
      isSettledBy: (status) => status === 404 || status === 451,
    },
    booklist: {
      stored: dismissedCollections,
      dismiss: this.api.dismissCollection,
      restore: this.api.restoreDismissedCollection,
      isSettledBy: () => false,
    },
  }

  /** Tells the server what was hidden while it couldn't hear of it, such as before signing in. */
  replay = (): Promise<void> => {
    const { userId } = this.storage
    if (!userId || isGuest()) return Promise.resolve()
    const running = this.replays.get(userId)
    if (running) return running
    const replay = this.run().finally(() => this.replays.delete(userId))
    this.replays.set(userId, replay)
    return replay
  }

  private async run(): Promise<void> {
    const isSame = sameAccount()
    for (const kind of [this.kinds.work, this.kinds.booklist]) {
      for (const id of kind.stored.unsyncedIds(this.storage).toReversed()) {
        if (!isSame()) return
        await this.replayOne(kind, id, isSame)
      }
    }
  }

  private async replayOne({ stored, dismiss, restore, isSettledBy }: Kind, id: string, isSame: () => boolean) {
    const { storage } = this
    const { userId } = storage
    const isStillHidden = () => stored.ids(storage).has(id)
    const settle = () => stored.removeUnsynced(storage, id, userId ?? undefined)
    if (!isStillHidden()) return settle()
    try {
      if (!(await dismiss(id))) return
      settle()
      if (isSame() && !isStillHidden()) await restore(id)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (failure instanceof BackendApiError && isSettledBy(failure.httpStatus)) settle()
      else if (failure.isServerAway) void betterMoment().then(this.replay)
    }
  }
}

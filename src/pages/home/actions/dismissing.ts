import { type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../../../core/developer-log'
import { onChange } from '../../../core/on-change'
import { isGuest, presentAccount, sameAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import type { PageController } from '../../../navigation/page-controller'
import { backendMessageOr } from '../../../net/backend-api-error'
import { insistently } from '../../../net/sent'
import { asFailure, Failure } from '../../../platform/failure'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { DismissalServer, type Dismissible } from './dismissal-server'

/** A second tap within this time, in milliseconds, was not meant for what took the first one's place. */
const secondTap = 400
const offerTime = 5000
/** What the developer log calls them. */
const logged = { work: 'work', booklist: 'collection' } as const

/** Something that shows feed items and can do without one of them. */
export interface DismissingView {
  /** Takes the item out. Returns how to put it back, or null when it wasn't there. */
  hide(key: string): ((leadsBack: boolean) => void) | null
}

export interface Dismissal {
  readonly kind: Dismissible
  readonly id: string
  readonly key: string
}

/** What became of telling the server: it knows, or it can't remember such things, or it may or may not know. */
type Told = 'known' | 'onlyHere' | Failure

interface Offer extends Dismissal {
  /** Null for a guest, of whom the server knows nothing. */
  readonly told: Promise<Told> | null
  readonly putBack: (leadsBack: boolean) => void
  isUndone: boolean
}

/** Hides works and booklists that a reader doesn't want, with a few seconds to think again. */
export class Dismissing {
  private readonly server = new DismissalServer()
  private readonly storage = find(localStorageService)
  private readonly offered = signal<Offer | null>(null)
  /** The last thing that the server was or will be told of each item. */
  private readonly queues = new Map<string, Promise<unknown>>()
  private timer: ReturnType<typeof setTimeout> | undefined
  private lastAt = Number.NEGATIVE_INFINITY

  constructor(
    private readonly owner: PageController,
    private readonly views: readonly DismissingView[],
  ) {
    owner.onClose(() => this.withdraw())
    owner.onClose(
      onChange(presentAccount, () => {
        this.withdraw()
        void this.replay()
      }),
    )
    void this.replay()
  }

  /** What can still be had back. */
  get offer(): ReadonlySignal<Dismissal | null> {
    return this.offered
  }

  replay = (): Promise<void> => this.server.replay()

  /** Ends the offer to undo: too much has changed. */
  withdraw(): void {
    clearTimeout(this.timer)
    this.offered.value = null
  }

  readonly dismiss = (dismissal: Dismissal): void => {
    if (dismissal.id === '' || performance.now() - this.lastAt < secondTap) return
    const putBack = this.hide(dismissal)
    if (!putBack) return
    this.lastAt = performance.now()
    const offer: Offer = { ...dismissal, putBack, isUndone: false, told: isGuest() ? null : this.tell(dismissal) }
    clearTimeout(this.timer)
    this.offered.value = offer
    this.timer = setTimeout(() => this.withdraw(), offerTime)
    void this.takeBackIfRefused(offer)
  }

  readonly undo = (): void => {
    const offer = this.offered.peek()
    if (!offer) return
    this.withdraw()
    offer.isUndone = true
    const { stored, restore } = this.server.kinds[offer.kind]
    stored.remove(this.storage, offer.id)
    offer.putBack(true)
    const { told } = offer
    if (!told) return
    const isSame = this.guard()
    void this.queue(offer.key, async () => {
      const outcome = await told
      if (outcome === 'onlyHere' || !isSame()) return
      try {
        await insistently(() => restore(offer.id))
      } catch (thrown) {
        developerLog('HomeController', `首页接口调用失败：undo dismiss ${logged[offer.kind]}`, asFailure(thrown))
        if (outcome !== 'known' || !isSame()) return
        this.hide(offer)
        this.apologise(thrown)
      }
    })
  }

  private hide(dismissal: Dismissal): ((leadsBack: boolean) => void) | null {
    const { kind, id, key } = dismissal
    const endings = this.views.flatMap((view) => view.hide(key) ?? [])
    if (endings.length === 0) return null
    this.server.kinds[kind].stored.add(this.storage, id)
    return (leadsBack) => {
      for (const putBack of endings) putBack(leadsBack)
    }
  }

  private async tell({ kind, id, key }: Dismissal): Promise<Told> {
    const { dismiss, stored } = this.server.kinds[kind]
    const userId = this.storage.userId ?? undefined
    try {
      const isKnown = await this.queue(key, () => insistently(() => dismiss(id)))
      if (isKnown) stored.removeUnsynced(this.storage, id, userId)
      else if (stored.ids(this.storage, userId).has(id)) stored.addUnsynced(this.storage, id, userId)
      return isKnown ? 'known' : 'onlyHere'
    } catch (thrown) {
      return asFailure(thrown)
    }
  }

  /** What the server didn't take isn't hidden, unless the reader wanted it back anyway. */
  private async takeBackIfRefused(offer: Offer): Promise<void> {
    const isSame = this.guard()
    const userId = this.storage.userId ?? undefined
    const failure = await offer.told
    if (!(failure instanceof Failure)) return
    developerLog('HomeController', `首页接口调用失败：dismiss ${logged[offer.kind]}`, failure)
    if (offer.isUndone) return
    this.server.kinds[offer.kind].stored.remove(this.storage, offer.id, userId)
    if (!isSame()) return
    if (this.offered.peek() === offer) this.withdraw()
    offer.putBack(false)
    this.apologise(failure)
  }

  private apologise = (failure: unknown) =>
    VarnelToast.show(backendMessageOr(failure, textNow(VarnelHomeTrialText).dismissFailed))

  private guard(): () => boolean {
    const isSame = sameAccount()
    return () => isSame() && !this.owner.isClosed
  }

  /** What is said of one item reaches the server in the order in which the reader meant it. */
  private queue<T>(key: string, tell: () => Promise<T>): Promise<T> {
    const told = (this.queues.get(key) ?? Promise.resolve()).then(tell)
    const tail = told
      .catch(() => {})
      .finally(() => {
        if (this.queues.get(key) === tail) this.queues.delete(key)
      })
    this.queues.set(key, tail)
    return told
  }
}

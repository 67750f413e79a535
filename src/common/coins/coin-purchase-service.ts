import { computed, signal } from '@preact/signals'
import { type CoinClientChannel, type CoinOrder, coinChannels } from '../../api/coins/coins'
import { coinSpendErrorMessage, readerCoinsApi } from '../../api/coins/reader-coins-api'
import { jsonMap } from '../../core/json'
import { onChange } from '../../core/on-change'
import { presentAccount, sameAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { sendOnce } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'
import { type CoinStore, CoinStoreFailure, coinStore } from '../../platform/coin-store'
import type { Failure } from '../../platform/failure'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { hasFields, KeptRequests } from '../sending/kept-requests'
import { StorePurchases } from './store-purchases'
import { noteWalletChange } from './wallet-revision'

export interface CoinPurchase {
  readonly packageKey: string
  /** By which a phone's store knows it, and its price. */
  readonly storeProductId: string
  readonly coins: number
  /** Where the reader pays; empty in a phone's store, which knows. */
  readonly region: string
}

/** An order that isn't settled yet. */
export interface OpenOrder {
  readonly orderId: string
  readonly packageKey: string
  readonly coins: number
  /** The payment provider's page; null in a phone's store. */
  readonly checkoutUrl: string | null
  /** Paid, and somebody looks at the payment. */
  readonly isHeld: boolean
  /** By which a phone's store names what was bought, and for whom. */
  readonly productId: string
  readonly token: string | null
}

/** What came of kept requests. For either, `app/kept-requests.ts` makes this service at the next start. */
const openOrders: AccountRecord<readonly OpenOrder[]> = {
  key: 'kept.order',
  // Earlier versions kept a single order, outside of a list.
  fromJson: (json) => [json].flat().filter((order) => typeof jsonMap(order).orderId === 'string') as OpenOrder[],
}

/** In milliseconds: soon after the payment, and later. */
const shortPause = 3000
const longPause = 60_000
const shortPauses = 20

/**
 * Buys coins, one payment at a time. What was ordered is on the device before it is sent, and its order until it is settled:
 * a reload, another tab and the next sign-in go on with it.
 */
export class CoinPurchaseService {
  private readonly api = find(readerCoinsApi)
  private readonly revision = signal(0)
  private readonly lastFailure = signal<Failure | null>(null)
  private readonly ordering = signal<string | null>(null)
  private readonly isCheckoutAway = signal(false)
  /** Orders that a phone's store has put off, such as until a parent agrees. */
  private readonly deferredIds = signal<readonly string[]>([])
  private readonly storePurchases: StorePurchases | null
  readonly channel: CoinClientChannel

  private readonly requests = new KeptRequests<CoinPurchase, CoinOrder>('orders', {
    isKnown: hasFields<CoinPurchase>({
      packageKey: 'string',
      storeProductId: 'string',
      coins: 'number',
      region: 'string',
    }),
    send: async (purchase, idempotencyKey) => {
      const { userId } = find(localStorageService)
      const isSameAccount = sameAccount()
      const order = await this.api.createOrder(this.channel, purchase.packageKey, idempotencyKey, purchase.region)
      const isIt = order.packageKey === purchase.packageKey && order.storeChannel === coinChannels[this.channel].store
      if (order.orderId === '' || !isIt) throw invalidResponse()
      const opened = openOrderOf(order, purchase)
      const canBePaid = this.store !== null || opened.checkoutUrl !== null || order.status !== 'requires_payment'
      if (canBePaid) this.change((orders) => [...without(orders, opened), opened], userId ?? '')
      else if (isSameAccount()) {
        // Nobody will ever pay for it.
        this.isCheckoutAway.value = true
        this.lastFailure.value = new CoinStoreFailure('unavailable')
      }
      return order
    },
    onSettled: (sent) => {
      if (sent.end === 'refused') VarnelToast.show(coinSpendErrorMessage(sent.failure, texts().purchaseFailed))
    },
  })

  constructor(private readonly store: CoinStore | null = coinStore) {
    this.channel = store?.channel ?? 'web'
    this.storePurchases = store && new StorePurchases(store, this)
    onChange(presentAccount, () => {
      this.lastFailure.value = null
      this.isCheckoutAway.value = false
    })
    const follow = (orders: readonly OpenOrder[]) => void orders.forEach(this.follow)
    onChange(
      () => this.open.value,
      (orders, before) => follow(before.reduce(without, orders)),
    )
    follow(this.open.peek())
  }

  /** Each waits for its payment, or for somebody to look at it; the newest is the last. */
  readonly open = computed((): readonly OpenOrder[] => {
    presentAccount()
    void this.revision.value
    return find(localStorageService).readRecord(openOrders)
  })

  /** The package that is being ordered. */
  readonly orderingKey = computed(() => this.ordering.value)

  /** An order was sent, and nobody knows yet whether it was made. */
  readonly isChecking = computed(() => this.ordering.value === null && this.requests.openFor(thing) !== null)

  /** Why the last purchase came to nothing. */
  readonly failure = computed(() => this.lastFailure.value)

  /**
   * Neither an order nor a question about one is open: the reader can't pay twice. Looking at a held payment may take days,
   * and must not keep them from buying something else.
   */
  readonly canBuy = computed(() => {
    const isFree = this.open.value.every(({ orderId, isHeld }) => isHeld || this.deferredIds.value.includes(orderId))
    return isFree && !this.isChecking.value && this.ordering.value === null
  })

  /** The server names no page for the payment that can be trusted. */
  readonly isCheckoutMissing = computed(() => this.isCheckoutAway.value)

  /** Another tab may have ordered meanwhile. */
  look = (): void => void this.revision.value++

  /** The order, when there is one at once; `failure` and `isChecking` tell of the rest. */
  buy = async (purchase: CoinPurchase): Promise<OpenOrder | null> => {
    this.look()
    if (!this.canBuy.peek()) return null
    const isSameAccount = sameAccount()
    this.lastFailure.value = null
    this.ordering.value = purchase.packageKey
    const sent = await this.requests.run(thing, purchase)
    this.ordering.value = null
    if (!isSameAccount()) return null
    if (sent?.end === 'refused') this.lastFailure.value = sent.failure
    if (sent?.end !== 'done') return null
    if (this.store) await this.handToStore(sent.answer, purchase)
    return this.stillOpen(sent.answer)
  }

  /** An order has come to its end. */
  settle(order: Named, end: 'paid' | Failure): void {
    if (!this.stillOpen(order)) return
    this.change((orders) => without(orders, order))
    if (end === 'paid') {
      noteWalletChange()
      VarnelToast.show(texts().success)
    } else this.lastFailure.value = end
  }

  /** It may never be paid for, and must not keep the reader from buying something else. */
  defer({ orderId }: OpenOrder): void {
    this.deferredIds.value = [...this.deferredIds.peek(), orderId]
  }

  private async handToStore(order: CoinOrder, { storeProductId }: CoinPurchase): Promise<void> {
    // Another product has another price than the one that the reader saw.
    if (order.storeProductId !== storeProductId) return this.settle(order, new CoinStoreFailure('unavailable'))
    const started = await sendOnce(() => this.store!.buy(order))
    if (started.end !== 'done') this.settle(order, started.failure)
  }

  /** Asks how an order stands until it is settled, more often in the first minute. */
  private follow = async (order: OpenOrder): Promise<void> => {
    if (this.storePurchases) return
    const isSameAccount = sameAccount()
    const isOpen = () => isSameAccount() && this.stillOpen(order) !== null
    for (let looks = 0; isOpen(); looks++) {
      const read = await sendOnce(() => this.api.order(order.orderId).ask())
      if (!isSameAccount()) return
      // Another tab may have settled it.
      this.look()
      if (!isOpen()) return
      if (read.end === 'done') this.learn(order, read.answer)
      else if (isGone(read.failure)) this.settle(order, new CoinStoreFailure('failed'))
      if (isOpen()) await betterMoment(looks < shortPauses ? shortPause : longPause)
    }
  }

  private learn(order: OpenOrder, { orderId, status }: CoinOrder): void {
    if (orderId !== order.orderId || status === null || status === 'requires_payment' || status === 'processing') return
    // Of what was refunded in part, the coins have come.
    if (status === 'paid' || status === 'partially_refunded') this.settle(order, 'paid')
    else if (status !== 'risk_hold') {
      this.settle(order, new CoinStoreFailure(status === 'cancelled' ? 'cancelled' : 'failed'))
    } else if (!this.stillOpen(order)?.isHeld) {
      this.change((orders) => orders.map((open) => (isSame(open, order) ? { ...open, isHeld: true } : open)))
    }
  }

  private stillOpen = (order: Named): OpenOrder | null => this.open.peek().find((open) => isSame(open, order)) ?? null

  private change(change: (orders: readonly OpenOrder[]) => readonly OpenOrder[], userId?: string): void {
    const changed = (orders: readonly OpenOrder[]) => {
      const left = change(orders)
      // Whatever stands there has this service made at the next start.
      return left.length > 0 ? left : null
    }
    find(localStorageService).changeRecord(openOrders, changed, userId)
    this.revision.value++
  }
}

type Named = Pick<OpenOrder, 'orderId'>

const isSame = (one: Named, other: Named) => one.orderId === other.orderId

const without = (orders: readonly OpenOrder[], gone: Named) => orders.filter((order) => !isSame(order, gone))

/** The server knows no such order: waiting for it would keep the shop closed for good. */
const isGone = (failure: Failure) => failure instanceof BackendApiError && failure.isGone

/** One order is made at a time. */
const thing = 'order'

const texts = () => textNow(VarnelCoinRechargePageText)

const openOrderOf = (order: CoinOrder, { packageKey, coins }: CoinPurchase): OpenOrder => ({
  orderId: order.orderId,
  packageKey,
  coins,
  checkoutUrl: safeCheckout(order),
  isHeld: false,
  productId: order.storeProductId,
  token: order.appAccountToken?.toLowerCase() ?? order.obfuscatedProfileId,
})

/** The reader types their card's number there. */
function safeCheckout({ checkoutUrl }: CoinOrder): string | null {
  const url = checkoutUrl && URL.canParse(checkoutUrl) ? new URL(checkoutUrl) : null
  return url?.protocol === 'https:' && url.username === '' && url.password === '' ? url.href : null
}

export const coinPurchaseService = service('CoinPurchaseService', () => new CoinPurchaseService())

import type { ReadonlySignal } from '@preact/signals'
import { coinChannels } from '../../api/coins/coins'
import { readerCoinsApi } from '../../api/coins/reader-coins-api'
import { developerLog } from '../../core/developer-log'
import { onChange } from '../../core/on-change'
import { isGuest, presentAccount, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { invalidResponse } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { type CoinStore, CoinStoreFailure, type CoinStorePurchase } from '../../platform/coin-store'
import { asFailure, type Failure } from '../../platform/failure'
import type { OpenOrder } from './coin-purchase-service'
import { noteWalletChange } from './wallet-revision'

interface Orders {
  readonly open: ReadonlySignal<readonly OpenOrder[]>
  readonly settle: (order: Pick<OpenOrder, 'orderId'>, end: 'paid' | Failure) => void
  readonly defer: (order: OpenOrder) => void
}

/**
 * What a phone's store has sold: the server checks it and brings the coins, and only then is the store told that it is
 * finished. What wasn't comes again, from the store or from here.
 */
export class StorePurchases {
  private readonly api = find(readerCoinsApi)
  private readonly unfinished = new Map<string, CoinStorePurchase>()
  private readonly underWay = new Set<string>()
  private readonly finished = new Set<string>()

  constructor(
    private readonly store: CoinStore,
    private readonly orders: Orders,
  ) {
    store.listen((purchase) => void this.receive(purchase))
    onChange(presentAccount, () => void this.begin())
    listenToLifecycle({ resumed: () => void this.recover() })
    void this.begin()
  }

  /** An order of which the store knows nothing was left before it was paid. */
  private async begin(): Promise<void> {
    const orders = this.orders.open.peek()
    const isSameAccount = sameAccount()
    const left = await this.recover()
    if (!left || !isSameAccount()) return
    const unpaid = orders.filter((order) => !left.some(({ productId }) => productId === order.productId))
    for (const order of unpaid) this.orders.settle(order, new CoinStoreFailure('cancelled'))
  }

  /** What the store had not finished; null when it couldn't say. */
  private async recover(): Promise<readonly CoinStorePurchase[] | null> {
    if (isGuest()) return null
    const isSameAccount = sameAccount()
    const left = await this.store.unfinished().catch(() => null)
    for (const purchase of [...this.unfinished.values(), ...(left ?? [])]) {
      if (!isSameAccount()) return null
      await this.receive(purchase)
    }
    return left
  }

  private async receive(purchase: CoinStorePurchase): Promise<void> {
    const order = this.orderOf(purchase)
    const { status, proof, finish } = purchase
    if (status === 'pending') {
      if (order) this.orders.defer(order)
      return
    }
    if (status === 'failed' || status === 'cancelled') {
      if (order) this.orders.settle(order, new CoinStoreFailure(status))
      return
    }
    if (proof === '' || !finish) {
      if (order) this.orders.settle(order, new CoinStoreFailure('missing_proof'))
      return
    }
    const key = purchase.transactionId || proof
    if (this.finished.has(key) || this.underWay.has(key) || isGuest()) return
    this.unfinished.set(key, purchase)
    this.underWay.add(key)
    try {
      if (!(await this.verify(purchase, order?.token && order.token === purchase.accountToken ? order : null))) return
      await finish()
      this.finished.add(key)
      this.unfinished.delete(key)
    } catch (thrown) {
      developerLog('CoinPurchaseService', 'a purchase is not finished yet', asFailure(thrown))
    } finally {
      this.underWay.delete(key)
    }
  }

  /** The store may name the product only, or nothing: then it is the newest. */
  private orderOf({ productId, accountToken }: CoinStorePurchase): OpenOrder | null {
    const orders = this.orders.open.peek().filter((order) => ['', order.productId].includes(productId))
    return orders.find(({ token }) => token && token === accountToken) ?? orders.at(-1) ?? null
  }

  /** Whether the server has brought the coins, to whoever bought them. */
  private async verify(purchase: CoinStorePurchase, order: OpenOrder | null): Promise<boolean> {
    const isSameAccount = sameAccount()
    const { channel } = this.store
    const packageKey = order?.packageKey ?? (await this.packageOf(purchase.productId))
    if (!packageKey) return false
    const orderId = order?.orderId ?? null
    const sent = await sendAgain(async () => {
      const answer = await this.api.verify(channel, { ...purchase, packageKey, orderId })
      const { storeChannel, orderId: paidId, packageKey: paidKey } = answer.order
      const isIt =
        storeChannel === coinChannels[channel].store &&
        (!order || paidId === orderId) &&
        (paidKey === '' || paidKey === packageKey)
      if (!answer.credited || !isIt) throw invalidResponse()
      return answer
    })
    if (sent.end === 'done') {
      if (isSameAccount()) {
        noteWalletChange()
        this.orders.settle(sent.answer.order, 'paid')
      }
      return true
    }
    if (sent.end === 'refused' && order && isSameAccount()) this.orders.settle(order, sent.failure)
    return false
  }

  private async packageOf(productId: string): Promise<string | undefined> {
    const { packages } = await this.api.packages(this.store.channel, '').ask()
    return packages.find(({ storeProductId }) => storeProductId === productId)?.packageKey
  }
}

import { Failure } from './failure'

export type CoinStoreTrouble = 'cancelled' | 'failed' | 'missing_proof' | 'unavailable'

/** A phone's store sold nothing. */
export class CoinStoreFailure extends Failure {
  constructor(readonly reason: CoinStoreTrouble) {
    super(`The store sold nothing: ${reason}`)
  }
}

/** A purchase as a phone's store reports it. */
export interface CoinStorePurchase {
  /** Empty where the store only says that the present purchase failed. */
  readonly productId: string
  readonly status: 'pending' | 'purchased' | 'restored' | 'failed' | 'cancelled'
  readonly transactionId: string | null
  /** What the server checks with the store; empty when there is none. */
  readonly proof: string
  /** The order's token, by which the purchase is known to belong to it. */
  readonly accountToken: string | null
  readonly packageName: string | null
  /** Tells the store that the coins have arrived. Until then it reports the purchase again. */
  readonly finish: (() => Promise<void>) | null
}

/** What an order has to carry for a phone's store. */
export interface CoinStoreOrder {
  readonly storeProductId: string
  readonly appAccountToken: string | null
  readonly obfuscatedAccountId: string | null
  readonly obfuscatedProfileId: string | null
}

/** The part of a phone's store that sells coins. */
export interface CoinStore {
  readonly channel: 'ios' | 'play'
  /** By product, as the store writes them. Only what has a price can be bought. */
  prices(productIds: readonly string[]): Promise<ReadonlyMap<string, string>>
  /** Ends once the store has taken over; how it ends comes through `listen`. */
  buy(order: CoinStoreOrder): Promise<void>
  listen(onPurchase: (purchase: CoinStorePurchase) => void): () => void
  /** Paid, and not finished. */
  unfinished(): Promise<readonly CoinStorePurchase[]>
}

/** Null in a browser, where coins are paid for on a page of the payment provider. */
export const coinStore: CoinStore | null = null

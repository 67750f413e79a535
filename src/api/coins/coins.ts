import { jsonIntOrNull } from '../../core/json'
import {
  date,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  object,
  text,
  textOrNull,
  trimmedOrNull,
  word,
} from '../../core/model'

/** What a work costs, and what may be given for it. */
export const CoinWorkPricing = model({
  chapterPriceCoins: intOrNull('chapter_price_coins'),
  workUnlockPriceCoins: intOrNull('work_unlock_price_coins'),
  workUnlocked: looseFlag('work_unlocked'),
  tipPresets: (map): readonly number[] => {
    const values = Array.isArray(map.tip_presets) ? map.tip_presets : []
    const presets = values.map((value) => jsonIntOrNull({ value }, 'value') ?? 0).filter((coins) => coins >= 1)
    return presets.length > 0 ? presets : [100, 600]
  },
  tipMin: intOrNull('tip_min'),
  tipMax: intOrNull('tip_max'),
  tipAvailable: looseFlag('tip_available'),
})
export interface CoinWorkPricing extends ModelOf<typeof CoinWorkPricing> {}

export const allowsTip = ({ tipMin, tipMax }: CoinWorkPricing, coins: number): boolean =>
  coins >= Math.max(1, tipMin ?? 1) && (tipMax === null || coins <= tipMax)

export const CoinTipResult = model({
  tipId: text('tip_id'),
  amountCoins: int('amount_coins'),
  coinsBalance: int('coins_balance'),
})
export interface CoinTipResult extends ModelOf<typeof CoinTipResult> {}

export const ReaderCreditWallet = model(
  {
    permanentCredits: int('permanent_credits'),
    temporaryCredits: int('temporary_credits'),
    totalCredits: int('total_credits'),
    coinsBalance: intOrNull('coins_balance'),
    paidCoins: intOrNull('paid_coins'),
    promoCoins: intOrNull('promo_coins'),
    /** How many coins can be spent on tips. Coins that the reader got as a present may not count. */
    tippableCoins: intOrNull('tippable_coins'),
    debtCoins: int('debt_coins'),
    spendingFrozen: looseFlag('spending_frozen'),
  },
  { balance: ({ coinsBalance, totalCredits }) => coinsBalance ?? totalCredits },
)
export interface ReaderCreditWallet extends ModelOf<typeof ReaderCreditWallet> {}

export const ReaderCreditTransaction = model({
  transactionId: text('transaction_id'),
  transactionType: text('transaction_type'),
  amountCredits: int('amount_credits'),
  sourceType: textOrNull('source_type'),
  title: trimmedOrNull('title'),
  createdAt: date('created_at'),
})
export interface ReaderCreditTransaction extends ModelOf<typeof ReaderCreditTransaction> {}

export const ReaderPaymentOrder = model({
  orderId: text('order_id'),
  status: text('status'),
  priceMicros: int('price_micros'),
  currency: text('currency'),
  createdAt: date('created_at'),
})
export interface ReaderPaymentOrder extends ModelOf<typeof ReaderPaymentOrder> {}

/** Where coins are bought. The phones' stores sell them natively, the others on a page of the payment provider. */
export const coinChannels = {
  ios: { store: 'apple_iap', checkout: 'native_store' },
  play: { store: 'google_play', checkout: 'native_store' },
  website: { store: 'airwallex', checkout: 'hosted_redirect' },
  web: { store: 'airwallex', checkout: 'hosted_redirect' },
} as const
export type CoinClientChannel = keyof typeof coinChannels

export const CoinPackage = model(
  {
    packageKey: text('package_key'),
    storeProductId: text('store_product_id'),
    coins: int('coins'),
    priceMicros: intOrNull('price_micros'),
    currency: textOrNull('currency'),
    referencePriceMicros: intOrNull('reference_price_micros'),
    referenceCurrency: textOrNull('reference_currency'),
  },
  {
    /** In millionths of the currency. */
    displayPrice: (item) =>
      price(item.currency, item.priceMicros) ?? price(item.referenceCurrency, item.referencePriceMicros),
  },
)
export interface CoinPackage extends ModelOf<typeof CoinPackage> {}

const price = (currency: string | null, micros: number | null) =>
  currency && micros !== null && micros > 0 ? { currency, micros } : null

export const CoinCatalog = model({
  clientChannel: text('client_channel'),
  storeChannel: text('store_channel'),
  checkoutMode: text('checkout_mode'),
  enabled: looseFlag('enabled'),
  packages: list('packages', CoinPackage),
})
export interface CoinCatalog extends ModelOf<typeof CoinCatalog> {}

const orderStatuses = [
  'requires_payment',
  'processing',
  'paid',
  'risk_hold',
  'failed',
  'cancelled',
  'refunded',
  'partially_refunded',
] as const

export const CoinOrder = model({
  orderId: text('order_id'),
  status: word('status', orderStatuses, null),
  packageKey: text('package_key'),
  storeProductId: text('store_product_id'),
  storeChannel: text('store_channel'),
  /** Ties a purchase in Apple's store to this account. */
  appAccountToken: object('apple', textOrNull('app_account_token')),
  obfuscatedAccountId: object('google', textOrNull('obfuscated_account_id')),
  obfuscatedProfileId: object('google', textOrNull('obfuscated_profile_id')),
  /** The payment provider's page. */
  checkoutUrl: object('airwallex', textOrNull('checkout_url')),
})
export interface CoinOrder extends ModelOf<typeof CoinOrder> {}

export const CoinVerification = model(
  {
    order: object('order', CoinOrder),
    grantedCoins: int('granted_coins'),
    alreadyGranted: looseFlag('already_granted'),
  },
  {
    credited: ({ order, grantedCoins, alreadyGranted }) => {
      if (order.orderId === '') return false
      if (order.status === 'paid') return grantedCoins >= 1 || alreadyGranted
      return alreadyGranted && order.status === 'partially_refunded'
    },
  },
)
export interface CoinVerification extends ModelOf<typeof CoinVerification> {}

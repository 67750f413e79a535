import { type Json, jsonIntOrNull, jsonString } from '../../core/json'
import { list } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import {
  CoinCatalog,
  type CoinClientChannel,
  CoinOrder,
  CoinTipResult,
  CoinVerification,
  CoinWorkPricing,
  coinChannels,
  ReaderCreditTransaction,
  ReaderCreditWallet,
  ReaderPaymentOrder,
} from './coins'

interface CoinTip {
  readonly workId: string
  readonly amountCoins: number
  readonly message: string
  /** Kept until the server has said yes or no, so that a repeated tip is paid once. */
  readonly idempotencyKey: string
}

interface CoinUnlock {
  readonly workId: string
  /** Left out for the whole work. */
  readonly chapterId?: string
  /** What the reader has agreed to pay; the server refuses another price. */
  readonly expectedPriceCoins: number
  readonly idempotencyKey: string
}

/** What a store says of a purchase. */
export interface CoinVerificationProof {
  readonly packageKey: string
  readonly proof: string
  readonly orderId: string | null
  readonly transactionId: string | null
  readonly productId: string
  readonly packageName: string | null
}

/** An unlock without an id is good only where there was nothing to pay. */
const checkUnlock = (priceKey: string) => (map: Json) => {
  const isFree = jsonIntOrNull(map, priceKey) === 0 && (priceKey !== 'price_coins' || map.access_status === 'entitled')
  if (jsonString(map, 'unlock_id') === '' && !isFree) throw invalidResponse()
}

/** Prices, unlocks and tips, and buying the coins for them. */
export class ReaderCoinsApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'insufficient_coins',
    'insufficient_credits',
    'insufficient_tippable_coins',
    'coin_spending_frozen',
    'coin_price_changed',
    'coin_action_unavailable',
    'coin_idempotency_conflict',
    'coin_commerce_unavailable',
    'coin_payment_adult_required',
    'coin_payment_region_required',
    'coin_payment_region_unsupported',
    'coin_payment_sandbox_account_required',
    'coin_payment_unavailable',
    'payment_channel_not_allowed',
    'purchase_owner_mismatch',
    'purchase_environment_mismatch',
  ])

  pricing = (workId: string, chapterId?: string) =>
    this.read(apiPath`/api/v1/reader/works/${workId}/coin-pricing`, CoinWorkPricing, {
      queryParameters: { chapter_id: chapterId },
    })

  packages = (channel: CoinClientChannel, region: string) =>
    this.read('/api/v1/reader/coins/packages', CoinCatalog, { queryParameters: { client_channel: channel, region } })

  createOrder = (channel: CoinClientChannel, packageKey: string, idempotencyKey: string, region: string) =>
    this.write('POST', '/api/v1/reader/coins/orders', CoinOrder, {
      data: {
        package_key: packageKey,
        client_channel: channel,
        region: region || undefined,
        idempotency_key: idempotencyKey,
      },
    })

  order = (orderId: string) => this.read(apiPath`/api/v1/reader/coins/orders/${orderId}`, CoinOrder)

  verify = (channel: CoinClientChannel, { packageKey, proof, orderId, ...purchase }: CoinVerificationProof) => {
    const { transactionId, productId, packageName } = purchase
    const apple = { signed_transaction: proof, transaction_id: transactionId }
    const google = { purchase_token: proof, product_id: productId, package_name: packageName }
    return this.write('POST', '/api/v1/reader/coins/purchases/verify', CoinVerification, {
      data: {
        store_channel: coinChannels[channel].store,
        order_id: orderId,
        package_key: packageKey,
        ...(channel === 'ios' ? { apple } : {}),
        ...(channel === 'play' ? { google } : {}),
      },
    })
  }

  tip = ({ workId, amountCoins, message, idempotencyKey }: CoinTip) => {
    const parse = (map: Json) => {
      const result = CoinTipResult(map)
      if (result.tipId === '') throw invalidResponse()
      return result
    }
    return this.write('POST', '/api/v1/reader/credits/tips', parse, {
      data: {
        work_id: workId,
        amount_coins: amountCoins,
        message: message || undefined,
        idempotency_key: idempotencyKey,
      },
    })
  }

  unlock = ({ workId, chapterId, expectedPriceCoins, idempotencyKey }: CoinUnlock): Promise<void> => {
    const data = {
      work_id: workId,
      chapter_id: chapterId,
      idempotency_key: idempotencyKey,
      expected_price_coins: expectedPriceCoins,
    }
    return chapterId === undefined
      ? this.write('POST', '/api/v1/reader/credits/work-unlocks', checkUnlock('price_coins'), { data })
      : this.write('POST', '/api/v1/reader/credits/chapter-unlocks', checkUnlock('price_credits'), { data })
  }
}

/** The reader's purse, and what went in and out. */
export class ReaderCreditApi extends ApiClient {
  wallet = () => this.read('/api/v1/reader/credits/wallet', ReaderCreditWallet)

  transactions = (limit = 50) =>
    this.read('/api/v1/reader/credits/transactions', list('items', ReaderCreditTransaction), {
      queryParameters: { limit },
    })

  paymentOrders = (limit = 50) =>
    this.read('/api/v1/reader/payment-orders', list('items', ReaderPaymentOrder), { queryParameters: { limit } })
}

export const readerCoinsApi = service('ReaderCoinsApi', () => new ReaderCoinsApi(find(httpUtil)))
export const readerCreditApi = service('ReaderCreditApi', () => new ReaderCreditApi(find(httpUtil)))

/** Why coins couldn't be spent, as the reader should hear it. */
export function coinSpendErrorMessage(error: unknown, fallback: string, isInsufficient = false): string {
  const text = textNow(VarnelCoinRechargePageText)
  const code = error instanceof BackendApiError ? error.code : ''
  if (code === 'coin_spending_frozen') return text.frozen
  if (isInsufficient) return text.insufficient
  if (code === 'coin_price_changed') return text.priceChanged
  if (code === 'coin_payment_adult_required') return text.adultRequired
  if (!(error instanceof BackendApiError)) return fallback
  if (code === 'coin_commerce_unavailable' || code === 'coin_payment_sandbox_account_required') {
    return text.commerceUnavailable
  }
  return error.message.trim() === '' ? fallback : error.message
}

import type { Context } from 'hono'
import type { Account } from '../accounts'
import { originOf } from '../answers/works'
import type { Area } from '../area'
import { pastOf } from '../library/pasts'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'

const channels: Readonly<Record<string, string>> = {
  ios: 'apple_iap',
  play: 'google_play',
  website: 'airwallex',
  web: 'airwallex',
}

/** What a coin costs where somebody pays, in hundredths of the currency. Coins are sold nowhere else. */
const regions: Readonly<Record<string, readonly [currency: string, hundredths: number]>> = {
  CN: ['CNY', 10],
  HK: ['HKD', 12],
  TW: ['TWD', 45],
  JP: ['JPY', 220],
  US: ['USD', 1.5],
  GB: ['GBP', 1.2],
  ...Object.fromEntries(['DE', 'FR', 'ES', 'IT', 'NL', 'IE'].map((region) => [region, ['EUR', 1.4]])),
}

const sizes = [60, 300, 680, 1280, 3280]
const keyOf = (coins: number) => `coins_${coins}`

/** Phones' stores have prices of their own. */
function packagesFor(region: string) {
  const [currency, hundredths] = regions[region] ?? regions.CN!
  return sizes.map((coins) => ({
    package_key: keyOf(coins),
    store_product_id: `varnel.coins.${coins}`,
    coins,
    bonus_coins: 0,
    price_micros: Math.round(coins * hundredths) * 10_000,
    currency,
  }))
}

type Status = 'requires_payment' | 'paid' | 'risk_hold' | 'failed' | 'cancelled'

export interface CoinOrder {
  readonly order_id: string
  readonly userId: string
  readonly package_key: string
  readonly store_channel: string
  readonly region: string
  readonly created_at: string
  readonly status: Status
  /** What a phone's store hands on with the purchase, so that it finds its order. */
  readonly token: string
}

const packageOf = ({ package_key, region }: CoinOrder) =>
  packagesFor(region).find((item) => item.package_key === package_key)!

/** Those that brought the coins which somebody has at the start. */
const firstOrders = (account: Account): readonly CoinOrder[] =>
  pastOf(account)
    .coins.transactions.filter((it) => it.source_type === 'order' && sizes.includes(it.amount_credits))
    .map(({ transaction_id, amount_credits, created_at }) => ({
      order_id: transaction_id,
      userId: account.userId,
      package_key: keyOf(amount_credits),
      store_channel: 'airwallex',
      region: 'CN',
      created_at,
      status: 'paid',
      token: '',
    }))

/** An order whose payment nobody makes is let go after this time. */
const patience = 30 * 60_000

const standing = (order: CoinOrder): Status =>
  order.status === 'requires_payment' && Date.now() - Date.parse(order.created_at) > patience
    ? 'cancelled'
    : order.status

/** Brings an order to its end; its coins come once, whoever asks again. */
export function endOrder(state: State, key: string, order: CoinOrder, status: Status): void {
  if (order.status === 'paid') return
  state.coinOrders.set(key, { ...order, status })
  if (status !== 'paid') return
  const { coins } = packageOf(order)
  const account = state.accounts.byId(order.userId)
  if (!account) return
  const wallet = state.wallets.of(account)
  const entry = {
    transaction_id: crypto.randomUUID(),
    transaction_type: 'grant',
    amount_credits: coins,
    source_type: 'order',
    title: '',
    work_id: null,
    created_at: new Date().toISOString(),
  }
  state.wallets.set(account, { ...wallet, paid: wallet.paid + coins, transactions: [entry, ...wallet.transactions] })
}

/** Buying coins. What a browser orders is paid for on the page that `checkout.ts` shows. */
export const coinOrdersArea: Area = (app, state) => {
  const answer = (c: Context, order: CoinOrder) => ({
    order_id: order.order_id,
    package_key: order.package_key,
    store_channel: order.store_channel,
    created_at: order.created_at,
    status: standing(order),
    store_product_id: packageOf(order).store_product_id,
    apple: { app_account_token: order.token },
    google: { obfuscated_account_id: order.userId, obfuscated_profile_id: order.token },
    airwallex: {
      checkout_url: `${originOf(c)}/checkout/${order.order_id}?lang=${c.req.header('x-varnel-locale') ?? ''}`,
    },
  })

  function channelOf(channel: string, region: string): string {
    const store = channels[channel]
    if (!store) throw new Refusal(400, 'payment_channel_not_allowed')
    if (store !== 'airwallex') return store
    if (region === '') throw new Refusal(400, 'coin_payment_region_required')
    if (!regions[region]) throw new Refusal(400, 'coin_payment_region_unsupported')
    return store
  }

  app.get('/api/v1/reader/coins/packages', (c) => {
    const account = requiredAccount(c, state)
    const [channel = '', region = ''] = [c.req.query('client_channel'), c.req.query('region')]
    const store_channel = channelOf(channel, region)
    const checkout_mode = store_channel === 'airwallex' ? 'hosted_redirect' : 'native_store'
    const enabled = account.ageBand.status === 'adult'
    return c.json({ client_channel: channel, store_channel, checkout_mode, enabled, packages: packagesFor(region) })
  })

  app.post('/api/v1/reader/coins/orders', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const key = `${account.userId} ${requiredText(body, 'idempotency_key')}`
    const [package_key, region] = [requiredText(body, 'package_key'), textIn(body, 'region')]
    if (account.ageBand.status !== 'adult') throw new Refusal(403, 'coin_payment_adult_required')
    const store_channel = channelOf(textIn(body, 'client_channel'), region)
    if (!sizes.some((coins) => keyOf(coins) === package_key)) throw new Refusal(400, 'bad_request')
    const order = state.coinOrders.get(key) ?? {
      order_id: crypto.randomUUID(),
      userId: account.userId,
      package_key,
      store_channel,
      region,
      created_at: new Date().toISOString(),
      status: 'requires_payment',
      token: crypto.randomUUID(),
    }
    state.coinOrders.set(key, order)
    return c.json(answer(c, order), 201)
  })

  app.get('/api/v1/reader/coins/orders/:id', (c) => {
    const { userId } = requiredAccount(c, state)
    const order = [...state.coinOrders.values()].find(({ order_id }) => order_id === c.req.param('id'))
    if (order?.userId !== userId) throw new Refusal(404, 'not_found')
    return c.json(answer(c, order))
  })

  /** Any proof is good here; each brings coins once. */
  app.post('/api/v1/reader/coins/purchases/verify', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const store_channel = requiredText(body, 'store_channel')
    const proof = proofIn(body.apple, 'signed_transaction') || proofIn(body.google, 'purchase_token')
    if (proof === '') throw new Refusal(400, 'field_required')
    const [key, order] = orderOf(account, body.order_id, proof, requiredText(body, 'package_key'), store_channel)
    const already_granted = order.status === 'paid'
    endOrder(state, key, order, 'paid')
    const granted_coins = already_granted ? 0 : packageOf(order).coins
    return c.json({ order: answer(c, state.coinOrders.get(key)!), granted_coins, already_granted })
  })

  /** The order that was paid for; a purchase that names none becomes one of its own. */
  function orderOf(account: Account, id: unknown, proof: string, package_key: string, store_channel: string) {
    const { userId } = account
    const found = [...state.coinOrders].find(([key, it]) => it.order_id === id || key === `${userId} ${proof}`)
    if (found && found[1].userId !== userId) throw new Refusal(403, 'purchase_owner_mismatch')
    if (found) return found
    const made: CoinOrder = {
      order_id: crypto.randomUUID(),
      userId,
      package_key,
      store_channel,
      region: '',
      created_at: new Date().toISOString(),
      status: 'requires_payment',
      token: '',
    }
    return [`${userId} ${proof}`, made] as const
  }

  app.get('/api/v1/reader/payment-orders', (c) => {
    const account = requiredAccount(c, state)
    const own = [...state.coinOrders.values()].filter(({ userId }) => userId === account.userId).reverse()
    const items = [...own, ...firstOrders(account)].map((order) => {
      const { price_micros, currency } = packageOf(order)
      const { order_id, created_at } = order
      return {
        order_id,
        status: standing(order),
        price_micros,
        currency,
        created_at,
        refunded_micros: 0,
        work_id: null,
      }
    })
    return c.json({ items })
  })
}

const proofIn = (part: unknown, name: string): string => {
  const value = (part as Readonly<Record<string, unknown>> | undefined)?.[name]
  return typeof value === 'string' ? value : ''
}

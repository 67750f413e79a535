import type { Area } from '../area'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'

const channels: Readonly<Record<string, string>> = {
  ios: 'apple_iap',
  play: 'google_play',
  website: 'airwallex',
  web: 'airwallex',
}

const packages = [
  [60, 6],
  [300, 30],
  [680, 68],
  [1280, 128],
  [3280, 328],
].map(([coins, price]) => ({
  package_key: `coins_${coins}`,
  store_product_id: `varnel.coins.${coins}`,
  coins: coins!,
  bonus_coins: 0,
  price_micros: price! * 1_000_000,
  currency: 'CNY',
}))

export interface CoinOrder {
  readonly order_id: string
  readonly userId: string
  readonly package_key: string
  readonly store_channel: string
  readonly created_at: string
  /** Whether its coins have arrived. */
  readonly isPaid: boolean
}

/** About as long as a real payment takes. */
const paymentMs = 8000

/** Buying coins. Nobody pays here: an order counts as paid a few seconds after it was made. */
export const coinOrdersArea: Area = (app, state) => {
  const answer = ({ isPaid, userId: _, ...order }: CoinOrder) => ({
    ...order,
    status: isPaid ? 'paid' : 'requires_payment',
    store_product_id: packages.find(({ package_key }) => package_key === order.package_key)?.store_product_id ?? '',
    airwallex: { checkout_url: `https://checkout.varnel.example/${order.order_id}` },
  })

  app.get('/api/v1/reader/coins/packages', (c) => {
    const account = requiredAccount(c, state)
    const channel = c.req.query('client_channel') ?? ''
    const store_channel = channels[channel]
    if (!store_channel) throw new Refusal(400, 'payment_channel_not_allowed')
    const checkout_mode = store_channel === 'airwallex' ? 'hosted_redirect' : 'native_store'
    const enabled = account.ageBand.status === 'adult'
    return c.json({ client_channel: channel, store_channel, checkout_mode, enabled, packages })
  })

  app.post('/api/v1/reader/coins/orders', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const key = `${account.userId} ${requiredText(body, 'idempotency_key')}`
    const package_key = requiredText(body, 'package_key')
    const store_channel = channels[textIn(body, 'client_channel')]
    if (account.ageBand.status !== 'adult') throw new Refusal(403, 'coin_payment_adult_required')
    if (!store_channel) throw new Refusal(400, 'payment_channel_not_allowed')
    if (!packages.some((it) => it.package_key === package_key)) throw new Refusal(400, 'bad_request')
    const made = { order_id: crypto.randomUUID(), created_at: new Date().toISOString(), isPaid: false }
    const order = state.coinOrders.get(key) ?? { ...made, userId: account.userId, package_key, store_channel }
    state.coinOrders.set(key, order)
    return c.json(answer(order), 201)
  })

  app.get('/api/v1/reader/coins/orders/:id', (c) => {
    const account = requiredAccount(c, state)
    const found = [...state.coinOrders].find(([, { order_id }]) => order_id === c.req.param('id'))
    if (found?.[1].userId !== account.userId) throw new Refusal(404, 'not_found')
    const [key, order] = found
    if (order.isPaid || Date.now() < Date.parse(order.created_at) + paymentMs) return c.json(answer(order))
    const paid = { ...order, isPaid: true }
    state.coinOrders.set(key, paid)
    const { coins } = packages.find(({ package_key }) => package_key === order.package_key)!
    const wallet = state.wallets.of(account)
    const entry = {
      transaction_id: crypto.randomUUID(),
      transaction_type: 'purchase',
      amount_credits: coins,
      source_type: 'order',
      title: '',
      work_id: null,
      created_at: new Date().toISOString(),
    }
    state.wallets.set(account, { ...wallet, paid: wallet.paid + coins, transactions: [entry, ...wallet.transactions] })
    return c.json(answer(paid))
  })

  app.get('/api/v1/reader/payment-orders', (c) => {
    const { userId } = requiredAccount(c, state)
    const own = [...state.coinOrders.values()].filter((order) => order.userId === userId).reverse()
    const items = own.map((order) => {
      const { order_id, status, created_at } = answer(order)
      const { price_micros, currency } = packages.find(({ package_key }) => package_key === order.package_key)!
      return { order_id, status, price_micros, currency, created_at, refunded_micros: 0, work_id: null }
    })
    return c.json({ items })
  })
}

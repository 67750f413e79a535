import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { resetAccountScopedSessions } from '../../core/account-scope'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { type CoinStore, CoinStoreFailure, type CoinStorePurchase } from '../../platform/coin-store'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { CoinPurchaseService } from './coin-purchase-service'

vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const ordersPath = '/api/v1/reader/coins/orders'
const purchase = { packageKey: 'coins_300', storeProductId: 'varnel.coins.300', coins: 300, region: 'US' }
let server: LocalServer
let storage: LocalStorageService

const account = () => server.state.accounts.byId(testReader.userId)!
const coins = () => server.state.wallets.of(account()).paid
const orders = () => [...server.state.coinOrders.values()]
const endAtCheckout = (end: string, order = orders()[0]) =>
  server.fetch(
    new Request(`https://beta.test.varnel.example/checkout/${order!.order_id}`, {
      method: 'POST',
      body: new URLSearchParams({ end }),
    }),
  )

/** Time flies in these tests. */
async function until(isSo: () => unknown): Promise<void> {
  while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 1000))
}

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
})

it('orders once when the answer is lost and the reader taps twice, and brings the coins once', async () => {
  const before = coins()
  const shop = new CoinPurchaseService()
  server.next(ordersPath, { drop: 'answer' })
  await inNoTime(async () => {
    const [order, second] = await Promise.all([shop.buy(purchase), shop.buy(purchase)])
    expect([order?.coins, second, orders().length, shop.canBuy.value]).toEqual([300, null, 1, false])
    expect(order?.checkoutUrl).toMatch(/^https:/)
    await endAtCheckout('paid')
    await endAtCheckout('paid')
    await until(() => shop.open.value.length === 0)
  })
  expect([coins() - before, shop.canBuy.value]).toEqual([300, true])
})

it('finds its order again after a restart and the next sign-in', async () => {
  const order = await new CoinPurchaseService().buy(purchase)
  // As earlier versions kept it.
  storage.setString(storage.accountKey('kept.order'), JSON.stringify(order))
  storage.clearAuthToken()
  resetAccountScopedSessions()
  const shop = new CoinPurchaseService()
  expect(shop.open.value).toEqual([])
  await signInTestReader(storage)
  expect([shop.open.value, shop.canBuy.value]).toEqual([[order], false])
})

it.each([
  ['risk_hold', [{ isHeld: true }], null],
  ['failed', [], expect.any(CoinStoreFailure)],
])('after “%s” at the checkout never asks for money that was paid, and sells on', async (end, open, failure) => {
  const shop = new CoinPurchaseService()
  await inNoTime(async () => {
    await shop.buy(purchase)
    await endAtCheckout(end)
    await until(() => shop.open.value[0]?.isHeld || shop.failure.value)
  })
  expect(shop.open.value).toMatchObject(open)
  expect([shop.failure.value, shop.canBuy.value]).toEqual([failure, true])
})

it('waits for a held payment also while another order comes and goes, and after a restart', async () => {
  const before = coins()
  const told = vi.spyOn(VarnelToast, 'show')
  await inNoTime(async () => {
    const shop = new CoinPurchaseService()
    await shop.buy(purchase)
    await endAtCheckout('risk_hold')
    await until(() => shop.canBuy.value)
    await shop.buy({ ...purchase, packageKey: 'coins_60', coins: 60 })
    expect(shop.open.value).toMatchObject([{ coins: 300, isHeld: true }, { coins: 60 }])
    const [later, held] = [new CoinPurchaseService(), orders()[0]!]
    await endAtCheckout('paid', orders()[1])
    await until(() => later.canBuy.value)
    expect(later.open.value).toMatchObject([{ orderId: held.order_id, isHeld: true }])
    await endAtCheckout('paid', held)
    await until(() => later.open.value.length === 0)
  })
  expect([coins() - before, told.mock.calls.length]).toEqual([360, 2])
  expect(storage.getString(storage.accountKey('kept.order'))).toBeNull()
})

it('waits no longer for an order that the server has forgotten', async () => {
  const shop = new CoinPurchaseService()
  await inNoTime(async () => {
    await shop.buy(purchase)
    server.state.coinOrders.clear()
    await until(() => shop.canBuy.value)
  })
  expect(shop.failure.value).toBeInstanceOf(CoinStoreFailure)
})

/** A phone's store that has taken the money. */
function storeThatSells(sold: CoinStorePurchase[]): CoinStore {
  let tell = (_purchase: CoinStorePurchase) => {}
  return {
    channel: 'play',
    prices: async (ids) => new Map(ids.map((id) => [id, '¥6'])),
    buy: async ({ storeProductId, obfuscatedProfileId }) => {
      const bought: CoinStorePurchase = {
        productId: storeProductId,
        status: 'purchased',
        transactionId: 't1',
        proof: 'proof',
        accountToken: obfuscatedProfileId,
        packageName: 'app',
        finish: async () => void sold.splice(0),
      }
      sold.push(bought)
      tell(bought)
    },
    listen: (onPurchase) => {
      tell = onPurchase
      return () => {}
    },
    unfinished: async () => sold,
  }
}

it('finishes a purchase in a store only when its coins have come, also after a restart', async () => {
  const before = coins()
  const sold: CoinStorePurchase[] = []
  server.next('/api/v1/reader/coins/purchases/verify', { status: 503, times: 'always' })
  await inNoTime(async () => {
    const shop = new CoinPurchaseService(storeThatSells(sold))
    await shop.buy({ ...purchase, region: '' })
    expect([sold.length, shop.canBuy.value]).toEqual([1, false])
  })
  server.recover()
  const shop = new CoinPurchaseService(storeThatSells(sold))
  await vi.waitFor(() => expect(sold).toEqual([]), 8000)
  expect([coins() - before, shop.open.value]).toEqual([300, []])
})

it('can sell again after a restart when the reader left the store without paying', async () => {
  const idle: CoinStore = { ...storeThatSells([]), buy: async () => {} }
  const before = new CoinPurchaseService(idle)
  await before.buy({ ...purchase, region: '' })
  expect(before.canBuy.value).toBe(false)
  const shop = new CoinPurchaseService(idle)
  await vi.waitFor(() => expect([shop.open.value, shop.canBuy.value]).toEqual([[], true]))
})

it('buys nothing in a store at another price than the reader saw', async () => {
  const sold: CoinStorePurchase[] = []
  const shop = new CoinPurchaseService(storeThatSells(sold))
  await shop.buy({ ...purchase, storeProductId: 'varnel.coins.60', region: '' })
  expect([sold, shop.open.value, shop.failure.value]).toEqual([[], [], expect.any(CoinStoreFailure)])
})

it('keeps no order open for which there is no safe page to pay on', async () => {
  storage = await startTestDevice(async (request) => {
    const answer = await server.fetch(request)
    return new Response((await answer.text()).replace('"checkout_url":"https:', '"checkout_url":"http:'), answer)
  })
  await signInTestReader(storage)
  const shop = new CoinPurchaseService()
  expect(await shop.buy(purchase)).toBeNull()
  expect([shop.open.value, shop.isCheckoutMissing.value]).toEqual([[], true])
  expect(shop.failure.value).toBeInstanceOf(CoinStoreFailure)
})

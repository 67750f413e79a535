import { beforeEach, expect, it, vi } from 'vitest'
import { publisherOf } from '../../../server/library/authors'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { coinTips } from '../../common/coins/coin-tips'
import { signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { CoinRechargeController } from './coin-recharge-controller'

vi.mock('../../platform/tab-for-later', () => ({ openTabForLater: () => ({ show() {}, close() {} }) }))
let server: LocalServer
let shop: CoinRechargeController

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  shop = new CoinRechargeController()
  return () => shop.close()
})

it('sells at the prices of where the reader pays, and never shows those of another place for them', async () => {
  for (const [region, currency] of [
    ['US', 'USD'],
    ['DE', 'EUR'],
  ] as const) {
    shop.selectRegion(region)
    expect(shop.offers.value).toEqual([])
    await vi.waitFor(() => expect(shop.offers.value[0]?.item.displayPrice?.currency).toBe(currency))
  }
  await shop.buy(shop.offers.value[0]!)
  expect([...server.state.coinOrders.values()]).toMatchObject([{ region: 'DE' }])
})

it('shows what is left when coins have gone elsewhere', async () => {
  await vi.waitFor(() => expect(shop.wallet.value).not.toBeNull())
  const before = shop.wallet.value!.totalCredits
  const workId = works().find(publisherOf)!.id
  await find(coinTips).run(workId, { workId, amountCoins: 60, message: '' })
  await vi.waitFor(() => expect(shop.wallet.value!.totalCredits).toBe(before - 60))
})

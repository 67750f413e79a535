import { beforeEach, expect, it, vi } from 'vitest'
import { publisherOf } from '../../../server/library/authors'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { find, forgetAllServices, provide } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { httpUtil } from '../../net/http-util'
import { signInTestReader, startTestDevice } from '../test-device'
import { CoinTipController } from './coin-tip-controller'
import { coinTips } from './coin-tips'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const tips = '/api/v1/reader/credits/tips'
let server: LocalServer
let storage: Awaited<ReturnType<typeof startTestDevice>>
beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
})
const open = async () => {
  const work = works().find((work) => publisherOf(work))!
  const tip = new CoinTipController([{ workId: work.id, title: work.title, author: work.author }])
  await vi.waitFor(() => expect(tip.quote.value).not.toBeNull())
  return tip
}
it.each([429, 401])(
  'lost, then %s, then again',
  async (status) => {
    const tip = await open()
    const before = tip.quote.value!.wallet.balance
    tip.amountText.value = '60'
    server.next(tips, { drop: 'answer' })
    server.next(tips, { status: status as 429, code: status === 429 ? 'rate_limited' : 'unauthorized', times: 2 })
    await tip.send()
    await tip.load()
    expect(before - tip.quote.value!.wallet.balance).toBe(60)
  },
  20000,
)
it('restart, another amount', async () => {
  const tip = await open()
  const before = tip.quote.value!.wallet.balance
  tip.amountText.value = '60'
  server.next(tips, { drop: 'answer', times: 'always' })
  expect(await tip.send()).toBeNull()
  tip.amountText.value = '200'
  expect([tip.canSend.value, tip.isChecking.value, tip.failure.value]).toEqual([false, true, null])
  const http = find(httpUtil)
  forgetAllServices()
  provide(localStorageService, storage)
  provide(httpUtil, http)
  server.recover()
  const next = await open()
  await vi.waitFor(() => expect(next.isChecking.value).toBe(false))
  next.amountText.value = '200'
  expect(await next.send()).toMatchObject({ amountCoins: 200, coinsBalance: before - 260 })
  expect(find(coinTips).openFor(next.selected.value.workId)).toBeNull()
}, 30000)

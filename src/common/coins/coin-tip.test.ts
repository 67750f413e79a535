import { beforeEach, expect, it, vi } from 'vitest'
import { publisherOf } from '../../../server/library/authors'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { Latest } from '../../core/latest'
import { navigator } from '../../navigation/navigator'
import { signInTestReader, startTestDevice } from '../test-device'
import { CoinTipController } from './coin-tip-controller'
import { buyCoins } from './recharge-button'
import { TippableWorks, type TipWork } from './tippable-works'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const tips = '/api/v1/reader/credits/tips'
const offered = works()
  .slice(0, 12)
  .map(({ id, title, author }): TipWork => ({ workId: id, title, author }))

let server: LocalServer
let storage: Awaited<ReturnType<typeof startTestDevice>>

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
})

async function tippable() {
  const found = new TippableWorks(new Latest({ isClosed: false }))
  found.set(offered)
  await vi.waitFor(() => expect(found.works.value.length).toBeGreaterThan(0))
  return found
}

async function openTip() {
  const controller = new CoinTipController((await tippable()).works.value)
  await vi.waitFor(() => expect(controller.quote.value).not.toBeNull())
  return controller
}

it('offers tips for works whose author is here, and none to a guest', async () => {
  const found = await tippable()
  const withAuthor = works().filter((work) => publisherOf(work))
  const expected = offered.filter(({ workId }) => withAuthor.some(({ id }) => id === workId))
  await vi.waitFor(() => expect(found.works.value).toEqual(expected))
  storage.clearAuthToken()
  expect(found.works.value).toEqual([])
})

it('gives a tip to the work that is chosen, with its words, once when the answer is lost', async () => {
  const tip = await openTip()
  const chosen = tip.works[1]!
  tip.selected.value = chosen
  tip.message.value = 'For the lamps'
  await vi.waitFor(() => expect(tip.quote.value).not.toBeNull())
  const before = tip.quote.value!.wallet.balance
  tip.amountText.value = '60'
  server.next(tips, { drop: 'answer' })
  expect(await tip.send()).toMatchObject({ amountCoins: 60, coinsBalance: before - 60 })
  expect(server.log.find(({ path }) => path === tips)?.body).toMatchObject({
    work_id: chosen.workId,
    message: 'For the lamps',
  })
  await tip.load()
  expect(tip.quote.value!.wallet.balance).toBe(before - 60)
})

it('knows the coins that came while the reader was buying some', async () => {
  const tip = await openTip()
  const account = server.state.accounts.byId(testReader.userId)!
  vi.spyOn(navigator, 'push').mockImplementation(async () => {
    server.state.wallets.set(account, { ...server.state.wallets.of(account), paid: 7000 })
  })
  await buyCoins()
  await vi.waitFor(() => expect(tip.quote.value!.wallet.balance).toBeGreaterThanOrEqual(7000))
})

it.each([
  ['', false, false],
  ['0', false, false],
  ['5001', false, false],
  ['99999999999999999999', false, false],
  ['4999', true, true],
  ['60', true, false],
])('takes “%s” as an amount: %s, and as more than there is: %s', async (typed, isAllowed, isShort) => {
  const tip = await openTip()
  tip.amountText.value = typed
  expect([tip.isAllowed.value, tip.isShort.value, tip.canSend.value]).toEqual([
    isAllowed,
    isShort,
    isAllowed && !isShort,
  ])
})

it('shows what is left when the coins have gone elsewhere', async () => {
  const [tip, elsewhere] = [await openTip(), await openTip()]
  const before = tip.quote.value!.wallet.tippableCoins!
  elsewhere.amountText.value = '600'
  await elsewhere.send()
  tip.amountText.value = '200'
  expect(await tip.send()).toBeNull()
  await vi.waitFor(() => expect(tip.quote.value!.wallet.tippableCoins).toBe(before - 600))
  tip.message.value = 'Please'
  expect([tip.isShort.value, tip.canSend.value]).toEqual([true, false])
})

it('sends nothing more once the server has frozen the coins', async () => {
  const tip = await openTip()
  tip.amountText.value = '10'
  server.next(tips, { status: 409, code: 'coin_spending_frozen' })
  await tip.send()
  expect([tip.isFrozen.value, tip.canSend.value]).toEqual([true, false])
})

it('takes a tip that was refused for want of coins, once the reader has bought some', async () => {
  const tip = await openTip()
  tip.amountText.value = '60'
  server.next(tips, { status: 409, code: 'insufficient_tippable_coins' })
  await tip.send()
  expect(tip.canSend.value).toBe(false)
  vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
  await buyCoins()
  await vi.waitFor(() => expect(tip.canSend.value).toBe(true))
})

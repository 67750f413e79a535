import { expect, it } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { provideTexts } from '../../text/provide-texts'
import { signedInHttp } from '../test-account'
import { allowsTip, CoinVerification, CoinWorkPricing } from './coins'
import { ReaderCoinsApi, ReaderCreditApi } from './reader-coins-api'

it('opens a chapter for its price, once for a repeated request', async () => {
  await provideTexts('en')
  const http = signedInHttp(createLocalServer())
  const [coins, credit] = [new ReaderCoinsApi(http), new ReaderCreditApi(http)]
  const work = works().find(({ access }) => access === 'coins_chapter')!
  const chapterId = work.chapters().at(-1)!.id
  const { chapterPriceCoins } = await coins.pricing(work.id, chapterId).ask()
  const { balance } = await credit.wallet().ask()
  const unlock = { workId: work.id, chapterId, expectedPriceCoins: chapterPriceCoins!, idempotencyKey: 'k' }
  await coins.unlock(unlock)
  await coins.unlock(unlock)
  expect((await credit.wallet().ask()).balance).toBe(balance - chapterPriceCoins!)
  await expect(coins.unlock({ ...unlock, expectedPriceCoins: 1, idempotencyKey: 'k2' })).rejects.toThrow()
})

it.each([
  [
    [50, 0, 300],
    [50, 300],
  ],
  [
    [0, -5, 'x'],
    [100, 600],
  ],
  ['none', [100, 600]],
])('offers of the tips %j those that can be given', (tip_presets, expected) => {
  expect(CoinWorkPricing({ tip_presets }).tipPresets).toEqual(expected)
})

it('knows which tips a work takes', () => {
  expect([0, 1, 9].map((coins) => allowsTip(CoinWorkPricing({ tip_min: 0, tip_max: 8 }), coins))).toEqual([
    false,
    true,
    false,
  ])
})

it.each([
  [{ order: { order_id: 'o', status: 'partially_refunded' }, already_granted: true }, true],
  [{ order: { order_id: 'o', status: 'paid' } }, false],
  [{ order: { status: 'paid' }, granted_coins: 5 }, false],
  [{ order: { order_id: 'o', status: 'paid' }, granted_coins: 5 }, true],
])('takes coins for given when the server says so: %o', (answer, expected) => {
  expect(CoinVerification(answer).credited).toBe(expected)
})

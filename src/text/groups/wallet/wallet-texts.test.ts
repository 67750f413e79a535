import { beforeEach, expect, it } from 'vitest'
import { provideTexts } from '../../provide-texts'
import { textNow } from '../../use-text'
import { VarnelCoinRechargePageText } from './coin-recharge-text'
import { VarnelSpendingPageText } from './spending-text'

beforeEach(() => provideTexts('en'))

it.each([
  [{ sourceType: null, type: 'tip', title: 'Night Rain' }, 'Tip · Night Rain'],
  [{ sourceType: 'unheard_of', type: 'spend', title: null }, 'Spent'],
  [{ sourceType: '', type: 'novelty', title: '' }, 'Other'],
])('names the transaction %o', (transaction, shown) => {
  expect(textNow(VarnelSpendingPageText).transactionTitle(transaction)).toBe(shown)
})

it('tells bought coins from given ones where the wallet does', () => {
  const text = textNow(VarnelSpendingPageText)
  const wallet = { paidCoins: 1200, promoCoins: 0, permanentCredits: 5, temporaryCredits: 6 }
  expect(text.breakdown(wallet)).toBe('Bought: 1.2K · bonus: 0')
  expect(text.breakdown({ ...wallet, promoCoins: null })).toBe('No expiry: 5 · expiring: 6')
  expect([5_000_000, 1_990_000].map((micros) => text.moneyOf(micros, 'USD'))).toEqual(['5.00 USD', '1.99 USD'])
})

it('says whom a tip goes to, from where, and within which bounds', () => {
  const text = textNow(VarnelCoinRechargePageText)
  expect([text.tipTargetValue('Night Rain', 'Lin'), text.tipTargetValue('Night Rain', '')]).toEqual([
    'Night Rain by Lin',
    'Night Rain',
  ])
  expect([text.tipFromChapter('The Ferry'), text.tipFromChapter(null)]).toEqual(['The Ferry', 'The end of a chapter'])
  expect([text.tipBounds(null, null), text.tipBounds(0, 50), text.tipBounds(5, null)]).toEqual([
    'At least 1 coin',
    '1 to 50 coins',
    'At least 5 coins',
  ])
})

import { accessTo, openedBy } from '../access'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { paidOnce } from '../done-once'
import { publisherOf } from '../library/authors'
import { chapterOf } from '../library/library'
import type { Work } from '../library/work'
import { limitOf } from '../paging'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'
import { requiredWork } from './works'

export interface Wallet {
  readonly paid: number
  /** Coins that were a present; they don't serve as tips. */
  readonly given: number
  readonly frozen: boolean
  readonly transactions: readonly Transaction[]
}

export interface Transaction {
  readonly transaction_id: string
  readonly transaction_type: string
  readonly amount_credits: number
  readonly source_type: string
  readonly title: string
  readonly work_id: string | null
  readonly created_at: string
}

const tipLimits = { tip_presets: [10, 60, 200, 600], tip_min: 1, tip_max: 5000 }

const answer = ({ paid, given, frozen }: Wallet) => ({
  permanent_credits: paid,
  temporary_credits: given,
  total_credits: paid + given,
  coins_balance: paid + given,
  paid_coins: paid,
  promo_coins: given,
  tippable_coins: paid,
  debt_coins: 0,
  spending_frozen: frozen,
  active_memberships: [],
  active_work_subscription_count: 0,
})

/** What a chapter costs, and the work as a whole; nothing for what isn't sold that way. */
function pricesOf(work: Work) {
  const { access, price = 0 } = work
  const isByChapter = access === 'coins_chapter'
  const chapters = Math.min(work.chapters().length, 400)
  return {
    chapter: isByChapter ? price : null,
    work: access === 'coins_work' ? price : isByChapter ? Math.max(price, Math.round(price * chapters * 0.8)) : null,
  }
}

function spend(
  state: State,
  account: Account,
  amount: number,
  spent: Omit<Transaction, 'created_at' | 'transaction_id'>,
) {
  const wallet = state.wallets.of(account)
  if (wallet.frozen) throw new Refusal(403, 'coin_spending_frozen')
  const isTip = spent.transaction_type === 'tip'
  const fromGiven = isTip ? 0 : Math.min(wallet.given, amount)
  if (wallet.paid < amount - fromGiven) {
    throw new Refusal(409, isTip ? 'insufficient_tippable_coins' : 'insufficient_coins')
  }
  const entry = { ...spent, transaction_id: crypto.randomUUID(), created_at: new Date().toISOString() }
  const paid = wallet.paid - (amount - fromGiven)
  const transactions = [entry, ...wallet.transactions]
  state.wallets.set(account, { ...wallet, paid, given: wallet.given - fromGiven, transactions })
  return entry
}

export const coinsArea: Area = (app, state) => {
  app.get('/api/v1/reader/credits/wallet', (c) => c.json(answer(state.wallets.of(requiredAccount(c, state)))))

  app.get('/api/v1/reader/credits/transactions', (c) =>
    c.json({ items: state.wallets.of(requiredAccount(c, state)).transactions.slice(0, limitOf(c, 50)) }),
  )

  app.get('/api/v1/reader/works/:workId/coin-pricing', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const account = accountOf(c, state)
    const opened = openedBy(state, account)
    const place = chapterOf(c.req.query('chapter_id') ?? '')
    const prices = pricesOf(work)
    const isLocked = place && accessTo(work, place.entry, opened) === 'entitlement_required'
    return c.json({
      chapter_price_coins: isLocked || !place ? prices.chapter : null,
      work_unlock_price_coins: prices.work,
      work_unlocked: opened.works.includes(work.id),
      ...tipLimits,
      tip_available: publisherOf(work) !== null && account !== null && account.ageBand.status === 'adult',
    })
  })

  app.post('/api/v1/reader/credits/chapter-unlocks', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const work = requiredWork(requiredText(body, 'work_id'))
    const place = chapterOf(requiredText(body, 'chapter_id'))
    const price = pricesOf(work).chapter
    if (place?.work !== work || price === null) throw new Refusal(409, 'coin_action_unavailable')
    if (body.expected_price_coins !== price) throw new Refusal(409, 'coin_price_changed')
    const unlocked = paidOnce(state, account, body, () => {
      const opened = state.opened.of(account)
      if (accessTo(work, place.entry, opened) !== 'entitlement_required') return { unlock_id: '', price_credits: 0 }
      const details = { source_type: 'chapter', title: `${work.title} · ${place.entry.title}`, work_id: work.id }
      spend(state, account, price, { transaction_type: 'spend', amount_credits: -price, ...details })
      state.opened.set(account, { ...opened, chapters: [...opened.chapters, place.entry.id] })
      return { unlock_id: crypto.randomUUID(), price_credits: price }
    })
    return c.json(unlocked)
  })

  app.post('/api/v1/reader/credits/work-unlocks', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const work = requiredWork(requiredText(body, 'work_id'))
    const price = pricesOf(work).work
    if (price === null) throw new Refusal(409, 'coin_action_unavailable')
    if (body.expected_price_coins !== price) throw new Refusal(409, 'coin_price_changed')
    const unlocked = paidOnce(state, account, body, () => {
      const opened = state.opened.of(account)
      if (opened.works.includes(work.id)) return { unlock_id: '', price_coins: 0, access_status: 'entitled' }
      const details = { source_type: 'work', title: work.title, work_id: work.id }
      spend(state, account, price, { transaction_type: 'spend', amount_credits: -price, ...details })
      state.opened.set(account, { ...opened, works: [...opened.works, work.id] })
      return { unlock_id: crypto.randomUUID(), price_coins: price, access_status: 'entitled' }
    })
    return c.json(unlocked)
  })

  app.post('/api/v1/reader/credits/tips', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const work = requiredWork(requiredText(body, 'work_id'))
    const amount = body.amount_coins
    if (
      typeof amount !== 'number' ||
      !Number.isInteger(amount) ||
      amount < tipLimits.tip_min ||
      amount > tipLimits.tip_max
    ) {
      throw new Refusal(400, 'bad_request')
    }
    if (account.ageBand.status !== 'adult') throw new Refusal(403, 'coin_payment_adult_required')
    if (publisherOf(work) === null) throw new Refusal(409, 'coin_action_unavailable')
    const tipped = paidOnce(state, account, body, () => {
      const details = { source_type: 'work', title: textIn(body, 'message') || work.title, work_id: work.id }
      const { transaction_id } = spend(state, account, amount, {
        transaction_type: 'tip',
        amount_credits: -amount,
        ...details,
      })
      const { coins_balance, tippable_coins } = answer(state.wallets.of(account))
      return { tip_id: transaction_id, amount_coins: amount, coins_balance, tippable_coins }
    })
    return c.json(tipped)
  })
}

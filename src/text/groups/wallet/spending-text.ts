import { choice, openChoice } from '../../choice'
import { decimal } from '../../decimal'
import { compact } from '../../placeholders'
import { at, counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Prices travel in millionths of the currency's unit. */
export const moneyAmount = (micros: number, localeTag: string): string => decimal(localeTag, micros / 1_000_000, 2)

interface Wallet {
  readonly paidCoins: number | null
  readonly promoCoins: number | null
  readonly permanentCredits: number
  readonly temporaryCredits: number
}

/** What went in and out of the wallet. */
export class VarnelSpendingPageText extends texts('pages.profileSpending', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  walletFailed: plain,
  balanceLabel: plain,
  balanceBreakdown: format(compact('permanent'), compact('temporary')),
  paidBreakdown: format(compact('paid'), compact('promo')),
  tab: at('tabs', choice(['transactions', 'orders'])),
  empty: choice(['transactions', 'orders']),
  credits: counted('amount'),
  money: format('amount', 'currency'),
  titled: at('transactionTitle', format('type', 'title')),
  transactionType: at(
    'transactionTypes',
    choice(['grant', 'spend', 'refund', 'expire', 'adjustment', 'tip', 'clawback'], { otherwise: 'unknown' }),
  ),
  /** What the coins were for, where the catalogue has a word for it. */
  sourceType: at('sourceTypes', openChoice({ otherwise: null })),
  orderStatus: at(
    'orderStatuses',
    choice(['requires_payment', 'risk_hold', 'paid', 'partially_refunded', 'refunded', 'cancelled'], {
      otherwise: 'unknown',
    }),
  ),
}) {
  moneyOf(micros: number, currency: string): string {
    return this.money({ amount: moneyAmount(micros, this.catalog.localeTag), currency })
  }

  /** Older wallets don't tell bought coins from given ones. */
  breakdown(wallet: Wallet): string {
    const { paidCoins: paid, promoCoins: promo, permanentCredits: permanent, temporaryCredits: temporary } = wallet
    return paid === null || promo === null
      ? this.balanceBreakdown({ permanent, temporary })
      : this.paidBreakdown({ paid, promo })
  }

  transactionTitle(transaction: { sourceType: string | null; type: string; title: string | null }): string {
    const type = this.sourceType(transaction.sourceType) ?? this.transactionType(transaction.type)
    return transaction.title ? this.titled({ type, title: transaction.title }) : type
  }
}

import { choice } from '../../choice'
import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'
import { moneyAmount } from '../wallet/spending-text'

/** What an author earns. */
export class VarnelCreatorRevenuePageText extends texts('pages.createCenterCreatorRevenue', {
  description: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  updated: format('time'),
  available: plain,
  net: plain,
  unsettled: plain,
  breakdownTitle: plain,
  gross: plain,
  refund: plain,
  settled: plain,
  paidOrders: plain,
  money: format('amount', 'currency'),
  currencyUnknown: plain,
  worksTitle: plain,
  workOrders: plural('count'),
  untitledWork: plain,
  worksEmpty: plain,
  payoutsTitle: plain,
  readOnlyNotice: plain,
  payoutStatus: choice(['submitted', 'reviewing', 'approved', 'rejected', 'paid', 'cancelled'], {
    otherwise: 'unknown',
  }),
  payoutsEmpty: plain,
  payoutsFailed: plain,
}) {
  moneyOf(micros: number, currency: string): string {
    return this.money({ amount: moneyAmount(micros, this.catalog.localeTag), currency })
  }
}

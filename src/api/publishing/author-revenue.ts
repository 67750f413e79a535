import { date, int, list, type ModelOf, model, text } from '../../core/model'

const Work = model({ title: text('title'), paidOrderCount: int('paid_order_count'), netMicros: int('net_micros') })

/** What an author has earned, in millionths of one currency. */
export const AuthorRevenueSummary = model({
  currency: text('currency'),
  grossMicros: int('gross_micros'),
  refundMicros: int('refund_micros'),
  netMicros: int('net_micros'),
  settledNetMicros: int('settled_net_micros'),
  unsettledNetMicros: int('unsettled_net_micros'),
  payoutAvailableMicros: int('payout_available_micros'),
  paidOrderCount: int('paid_order_count'),
  works: list('works', Work),
  generatedAt: date('generated_at'),
})
export interface AuthorRevenueSummary extends ModelOf<typeof AuthorRevenueSummary> {}

export const AuthorPayoutRequest = model({
  status: text('status'),
  currency: text('currency'),
  amountMicros: int('amount_micros'),
  requestedAt: date('requested_at'),
})
export interface AuthorPayoutRequest extends ModelOf<typeof AuthorPayoutRequest> {}

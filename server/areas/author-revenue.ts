import type { Account } from '../accounts'
import type { Area } from '../area'
import { chancesOf } from '../library/ids'
import { receptionOf } from '../library/reception'
import { daysAgo } from '../library/times'
import type { Manuscript } from '../manuscripts'
import { requiredAccount } from '../request'

const currency = 'CNY'
/** Of a coin, what its author gets, in millionths. */
const share = 70_000

/** What authors earn. Nobody reads here but us: the readers of a work are taken to have paid now and then. */
export const authorRevenueArea: Area = (app, state) => {
  function revenueOf({ work }: Manuscript) {
    const { readers } = receptionOf(work)
    const paid_order_count = Math.ceil((readers / 200) * chancesOf(`revenue ${work.id}`)())
    const gross_micros = paid_order_count * (work.price ?? 20) * share
    const refund_micros = Math.round(gross_micros / 50)
    return {
      work_id: work.id,
      title: work.title,
      paid_order_count,
      gross_micros,
      refund_micros,
      net_micros: gross_micros - refund_micros,
    }
  }

  const worksOf = (account: Account) =>
    state.manuscripts
      .of(account)
      .filter(({ standing }) => standing === 'published')
      .map(revenueOf)
      .filter((work) => work.paid_order_count > 0)

  app.get('/api/v1/author/revenue/summary', (c) => {
    const works = worksOf(requiredAccount(c, state))
    const sum = (of: (work: (typeof works)[number]) => number) => works.reduce((total, work) => total + of(work), 0)
    const net = sum((work) => work.net_micros)
    const settled = Math.round(net * 0.8)
    return c.json({
      currency,
      gross_micros: sum((work) => work.gross_micros),
      refund_micros: sum((work) => work.refund_micros),
      net_micros: net,
      settled_net_micros: settled,
      unsettled_net_micros: net - settled,
      payout_available_micros: Math.round(settled / 2),
      payout_requested_micros: 0,
      payout_paid_micros: settled - Math.round(settled / 2),
      paid_order_count: sum((work) => work.paid_order_count),
      works,
      generated_at: new Date().toISOString(),
    })
  })

  app.get('/api/v1/author/revenue/payout-requests', (c) => {
    const net = worksOf(requiredAccount(c, state)).reduce((total, work) => total + work.net_micros, 0)
    const payouts =
      net > 0
        ? [
            { status: 'paid', days: 40, part: 0.25 },
            { status: 'reviewing', days: 3, part: 0.15 },
          ]
        : []
    return c.json(
      payouts.map(({ status, days, part }) => ({
        payout_request_id: `${status}-${days}`,
        status,
        currency,
        amount_micros: Math.round(net * part),
        requested_at: daysAgo(days),
        updated_at: daysAgo(days),
      })),
    )
  })
}

import type { Area } from '../area'
import { worded } from '../words'
import { endOrder } from './coin-orders'

const ends = {
  paid: ['付款', 'Pay'],
  risk_hold: ['付款，但需要核对', 'Pay, and have it looked at'],
  failed: ['让付款失败', 'Let the payment fail'],
  cancelled: ['取消订单', 'Cancel the order'],
} as const

/** The payment provider's page, in a world without money: whoever pays says how it ends. */
export const checkoutArea: Area = (app, state) => {
  const find = (id: string) => [...state.coinOrders].find(([, { order_id }]) => order_id === id)
  const page = (body: string) =>
    `<!doctype html><meta name="viewport" content="width=device-width"><title>Payment</title>
<style>body{font:16px system-ui;max-width:24em;margin:3em auto;padding:0 1em}button{display:block;width:100%;margin:.5em 0;padding:.8em;font:inherit}</style>${body}`

  app.get('/checkout/:id', (c) => {
    const order = find(c.req.param('id'))?.[1]
    if (!order) return c.html(page('<p>?</p>'), 404)
    const buttons = Object.entries(ends).map(
      ([end, words]) => `<button name="end" value="${end}">${worded(c, words)}</button>`,
    )
    const coins = order.package_key.replace('coins_', '')
    return c.html(
      page(`<h1>${worded(c, ['书币', 'Coins'])}: ${coins}</h1><form method="post">${buttons.join('')}</form>`),
    )
  })

  app.post('/checkout/:id', async (c) => {
    const found = find(c.req.param('id'))
    const { end } = await c.req.parseBody()
    if (!found || typeof end !== 'string' || !(end in ends)) return c.html(page('<p>?</p>'), 400)
    endOrder(state, found[0], found[1], end as keyof typeof ends)
    return c.html(page(`<p>${worded(c, ['好了，可以回去了。', 'Done. You can go back now.'])}</p>`))
  })
}

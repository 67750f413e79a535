import type { Context } from 'hono'
import type { Account } from './accounts'
import { Refusal } from './refusal'
import { type Body, requiredText } from './request'
import type { State } from './state'

type Conflict = 'idempotency_key_reused' | 'coin_idempotency_conflict'

/** A write sent again with its key, after an answer that got lost, is answered again and not done twice. */
export function doneOnce(c: Context, state: State, account: Account, asked: unknown, act: () => object): object {
  const key = c.req.header('idempotency-key') ?? ''
  if (key.length < 8 || key.length > 128) throw new Refusal(400, 'idempotency_key_invalid')
  return answeredOnce(state, `${account.userId} ${c.req.path} ${key}`, asked, 'idempotency_key_reused', act)
}

/** The same for payments: their key is in the body, and each has its own, whatever is paid. */
export const paidOnce = (state: State, account: Account, body: Body, act: () => object): object =>
  answeredOnce(
    state,
    `${account.userId} ${requiredText(body, 'idempotency_key')}`,
    body,
    'coin_idempotency_conflict',
    act,
  )

function answeredOnce(state: State, place: string, asked: unknown, conflict: Conflict, act: () => object): object {
  const former = state.answeredWrites.get(place)
  const words = JSON.stringify(asked)
  if (former && former.asked !== words) throw new Refusal(409, conflict)
  const answer = former?.answer ?? act()
  state.answeredWrites.set(place, { asked: words, answer })
  return answer
}

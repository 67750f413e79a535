import type { Context } from 'hono'
import type { Account } from './accounts'
import { Refusal } from './refusal'
import type { State } from './state'

/** A write sent again with its key, after an answer that got lost, is answered again and not done twice. */
export function doneOnce(c: Context, state: State, account: Account, asked: unknown, act: () => object): object {
  const key = c.req.header('idempotency-key') ?? ''
  if (key.length < 8 || key.length > 128) throw new Refusal(400, 'idempotency_key_invalid')
  const place = `${account.userId} ${c.req.path} ${key}`
  const former = state.answeredWrites.get(place)
  const words = JSON.stringify(asked)
  if (former && former.asked !== words) throw new Refusal(409, 'idempotency_key_reused')
  const answer = former?.answer ?? act()
  state.answeredWrites.set(place, { asked: words, answer })
  return answer
}

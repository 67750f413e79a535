import type { Context } from 'hono'
import type { Account } from './accounts'
import { Refusal } from './refusal'
import type { Session } from './sessions'
import type { State } from './state'

export type Body = Readonly<Record<string, unknown>>

/** The JSON object that a request carries. */
export async function bodyOf(c: Context): Promise<Body> {
  const body: unknown = await c.req.json().catch(() => null)
  if (typeof body !== 'object' || body === null || Array.isArray(body)) throw new Refusal(400, 'bad_request')
  return body as Body
}

export const textIn = (body: Body, field: string): string => {
  const value = body[field]
  return typeof value === 'string' ? value : ''
}

export function requiredText(body: Body, field: string): string {
  const text = textIn(body, field)
  if (text.trim() === '') throw new Refusal(400, 'field_required', { field })
  return text
}

const tokenIn = (c: Context) => c.req.header('authorization')?.replace(/^Bearer /, '')

/** The signed-in account, or none for a guest. A token that is not good is refused, whatever the path allows. */
export function accountOf(c: Context, { accounts, sessions }: State): Account | null {
  const token = tokenIn(c)
  if (token === undefined) return null
  const session = sessions.ofToken(token)
  const account = session && accounts.byId(session.userId)
  if (!account) throw new Refusal(401, 'unauthorized')
  if (session.isEnded) throw new Refusal(401, 'session_inactive')
  return account
}

export function requiredAccount(c: Context, state: State): Account {
  const account = accountOf(c, state)
  if (!account) throw new Refusal(401, 'unauthorized')
  return account
}

export const sessionOf = (c: Context, { sessions }: State): Session | null => sessions.ofToken(tokenIn(c) ?? '')

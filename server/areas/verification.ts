import type { Context } from 'hono'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'
import { checkedPassword } from './auth'

const resetPurpose = 'reset_password'

/** Codes that prove an address, and the way back in for who forgot the password. */
export const verificationArea: Area = (app, state) => {
  app.post('/api/v1/auth/verification-codes', async (c) => {
    const body = await bodyOf(c)
    const purpose = requiredText(body, 'purpose')
    checkChannel(textIn(body, 'channel'))
    const address = addressFor(c, state, purpose, body)
    const wait = state.codes.secondsToWait(address, purpose)
    if (wait > 0) throw new Refusal(429, 'verification_code_too_frequent', { retry_after_seconds: String(wait) })
    const sent = state.codes.send(address, purpose)
    return c.json({
      status: 'sent',
      channel: 'email',
      purpose,
      retry_after_seconds: state.codes.secondsToWait(address, purpose),
      expires_at: state.codes.expiryOf(sent),
    })
  })

  app.post('/api/v1/auth/password-reset/request', async (c) => {
    const body = await bodyOf(c)
    checkChannel(textIn(body, 'verification_channel'))
    const account = state.accounts.byIdentifier(requiredText(body, 'identifier'))
    // Nobody learns here whether an account exists.
    if (account) state.codes.send(account.email, resetPurpose)
    const expiresAt = state.codes.expiryOf({ sentAt: Date.now() })
    const answer = { status: 'sent', channel: 'email', purpose: resetPurpose, expires_at: expiresAt }
    return c.json({ ...answer, request_id: crypto.randomUUID() })
  })

  app.post('/api/v1/auth/password-reset/confirm', async (c) => {
    const body = await bodyOf(c)
    const account = state.accounts.byIdentifier(requiredText(body, 'identifier'))
    const password = checkedPassword(requiredText(body, 'new_password'))
    checkChannel(textIn(body, 'verification_channel'))
    if (!account || !state.codes.use(account.email, resetPurpose, requiredText(body, 'verification_code'))) {
      throw new Refusal(400, 'invalid_verification_code')
    }
    state.accounts.change(account.userId, { password })
    const revoked = state.sessions.endAll(account.userId)
    return c.json({ status: 'reset', user_id: account.userId, revoked_session_count: revoked })
  })
}

function checkChannel(channel: string): void {
  if (channel !== 'email') throw new Refusal(400, 'verification_channel_disabled')
}

/** The identifier is an address, but for a change of password, which may name the account. */
function addressFor(c: Context, state: State, purpose: string, body: Body): string {
  const identifier = requiredText(body, 'identifier')
  if (!['login', 'register', 'bind_identity', 'change_password'].includes(purpose)) {
    throw new Refusal(400, 'invalid_value', { field: 'purpose' })
  }
  const account = ['bind_identity', 'change_password'].includes(purpose) ? requiredAccount(c, state) : null
  const address = account && purpose === 'change_password' ? account.email : identifier
  if (!/^\S+@\S+$/.test(address.trim())) throw new Refusal(400, 'invalid_value', { field: 'identifier' })
  return address
}

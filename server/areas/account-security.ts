import { type Account, declaredAge, type Identity, newIdentity } from '../accounts'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, sessionOf, textIn } from '../request'
import type { State } from '../state'
import { checkAgeAnswer, checkedPassword } from './auth'

/** What protects an account: its devices, its addresses, its password, and its end. */
export const accountSecurityArea: Area = (app, state) => {
  app.get('/api/v1/auth/sessions', (c) => {
    const account = requiredAccount(c, state)
    const current = sessionOf(c, state)
    const items = state.sessions.ofUser(account.userId).map((session) => ({
      session_id: session.id,
      status: session.isEnded ? 'revoked' : 'active',
      is_current: session === current,
      created_at: session.createdAt.toISOString(),
      last_seen_at: session.lastSeenAt.toISOString(),
    }))
    return c.json({ items })
  })

  app.post('/api/v1/auth/sessions/revoke-others', (c) => {
    const revoked = state.sessions.endAll(requiredAccount(c, state).userId, sessionOf(c, state))
    return c.json({ revoked_session_count: revoked })
  })

  app.post('/api/v1/auth/sessions/:sessionId/revoke', (c) => {
    const sessions = state.sessions.ofUser(requiredAccount(c, state).userId)
    const session = sessions.find(({ id }) => id === c.req.param('sessionId'))
    if (!session) throw new Refusal(404, 'not_found')
    session.isEnded = true
    return c.json({ status: 'revoked' })
  })

  app.get('/api/v1/auth/identity-bindings', (c) =>
    c.json({ items: requiredAccount(c, state).identities.map(identityAnswer) }),
  )

  app.post('/api/v1/auth/identity-bindings', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const email = requiredText(body, 'identifier').trim().toLowerCase()
    reauthenticate(state, account, body)
    if (!state.codes.use(email, 'bind_identity', requiredText(body, 'verification_code'))) {
      throw new Refusal(400, 'invalid_verification_code')
    }
    if (state.accounts.byIdentifier(email)) {
      throw new Refusal(409, 'conflict', { reason_code: 'account_identifier_already_registered' })
    }
    const identity = newIdentity('email', email)
    state.accounts.change(account.userId, { email, identities: [...account.identities, identity] })
    return c.json(identityAnswer(identity), 201)
  })

  app.delete('/api/v1/auth/identity-bindings/:identityId', async (c) => {
    const account = requiredAccount(c, state)
    reauthenticate(state, account, await bodyOf(c))
    const identities = account.identities.filter(({ id }) => id !== c.req.param('identityId'))
    if (identities.length === account.identities.length) throw new Refusal(404, 'not_found')
    const email = identities.find(({ provider }) => provider === 'email')?.address ?? identities[0]?.address ?? ''
    state.accounts.change(account.userId, { email, identities })
    return c.json({ status: 'unlinked' })
  })

  app.post('/api/v1/auth/password/change', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const password = checkedPassword(requiredText(body, 'new_password'))
    if (state.accounts.byIdentifier(requiredText(body, 'identifier')) !== account) {
      throw new Refusal(400, 'invalid_value', { field: 'identifier' })
    }
    proveForPassword(state, account, body)
    state.accounts.change(account.userId, { password })
    const revoked = state.sessions.endAll(account.userId, sessionOf(c, state))
    return c.json({ status: 'changed', revoked_session_count: revoked })
  })

  app.delete('/api/v1/auth/account', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    if (textIn(body, 'confirmation') !== 'delete_account') {
      throw new Refusal(400, 'invalid_value', { field: 'confirmation' })
    }
    reauthenticate(state, account, body)
    state.sessions.endAll(account.userId)
    state.accounts.remove(account.userId)
    state.setBooklists(state.booklists().filter(({ ownerId }) => ownerId !== account.userId))
    return c.json({ status: 'deleted', deleted_at: new Date().toISOString() })
  })

  app.put('/api/v1/auth/age-band', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    checkAgeAnswer(body)
    const { ageBand } = account
    const answer = textIn(body, 'age_band')
    if (!ageBand.question_pending && answer !== ageBand.status && !ageBand.self_change_allowed_to.includes(answer)) {
      throw new Refusal(403, 'age_band_change_requires_support')
    }
    const changed = state.accounts.change(account.userId, { ageBand: declaredAge(answer) })
    return c.json({ age_band: changed.ageBand, account_restricted: answer === 'under_16' })
  })
}

const identityAnswer = ({ id, provider, address, createdAt }: Identity) => {
  const at = createdAt.toISOString()
  return {
    identity_id: id,
    identity_type: provider === 'email' ? 'email' : 'oauth',
    provider: provider === 'email' ? '' : provider,
    display_identifier: address,
    status: 'active',
    binding_key: `${provider}:${address}`,
    verified_at: at,
    created_at: at,
    updated_at: at,
  }
}

/** A 401 here tells of a wrong proof; the session goes on. */
function reauthenticate({ identityProvider }: State, account: Account, body: Body): void {
  const password = textIn(body, 'current_password')
  if (password !== '') {
    if (password !== account.password) throw new Refusal(401, 'invalid_credentials')
    return
  }
  const { id_token, nonce } = (body.oauth_credential ?? {}) as Readonly<Record<string, string>>
  const identity = identityProvider.read(textIn(body, 'oauth_provider'), id_token ?? '', nonce ?? '')
  const isOwn = account.identities.some(
    ({ provider, address }) => provider === identity?.provider && address === identity.email,
  )
  if (!isOwn) throw new Refusal(401, 'reauthentication_required')
}

function proveForPassword({ codes }: State, account: Account, body: Body): void {
  const password = textIn(body, 'current_password')
  const code = textIn(body, 'verification_code')
  if (password === '' && code === '') throw new Refusal(400, 'current_password_or_verification_code_required')
  if (code !== '' && !codes.use(account.email, 'change_password', code)) {
    throw new Refusal(400, 'invalid_verification_code')
  }
  if (code === '' && account.password === '') throw new Refusal(400, 'no_active_credential')
  if (code === '' && password !== account.password) throw new Refusal(400, 'invalid_credentials')
}

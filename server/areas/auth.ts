import type { Context } from 'hono'
import { type Account, newIdentity } from '../accounts'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { Session } from '../sessions'
import type { State } from '../state'
import { acknowledgeAtStart } from './privacy'

const shortestPassword = 8

export const authArea: Area = (app, state) => {
  app.post('/api/v1/auth/login', async (c) => {
    const body = await bodyOf(c)
    const identifier = requiredText(body, 'identifier')
    const code = textIn(body, 'verification_code')
    if (code !== '') return loginWithCode(c, state, body)
    const password = textIn(body, 'password')
    if (password === '') throw new Refusal(400, 'password_or_verification_code_required')
    const account = state.accounts.byIdentifier(identifier)
    if (account?.password !== password) throw new Refusal(401, 'invalid_credentials')
    return c.json(tokenAnswer(state, account))
  })

  app.post('/api/v1/auth/register', async (c) => {
    const body = await bodyOf(c)
    const email = requiredText(body, 'email').trim().toLowerCase()
    const code = textIn(body, 'verification_code')
    checkConsent(body)
    const password = checkedPassword(requiredText(body, 'password'))
    if (code === '') throw new Refusal(400, 'verification_code_required')
    if (!state.codes.use(email, 'register', code)) throw new Refusal(400, 'invalid_verification_code')
    if (state.accounts.byIdentifier(email)) {
      throw new Refusal(409, 'conflict', { reason_code: 'account_identifier_already_registered' })
    }
    return c.json(tokenAnswer(state, createAccount(state, body, { email, password }), true), 201)
  })

  app.get('/api/v1/auth/oauth/providers', (c) => {
    const items = Object.entries(state.identityProvider.enabled).map(([provider, enabled]) => ({ provider, enabled }))
    return c.json({ items })
  })

  app.post('/api/v1/auth/oauth/:provider/login', async (c) => {
    const provider = c.req.param('provider')
    const body = await bodyOf(c)
    const identity = state.identityProvider.read(provider, requiredText(body, 'id_token'), textIn(body, 'nonce'))
    if (!identity) throw new Refusal(401, 'invalid_credentials')
    const account = state.accounts.byIdentifier(identity.email)
    if (account) return c.json(tokenAnswer(state, withIdentity(state, account, provider, identity.email)))
    checkConsent(body)
    const created = createAccount(state, body, { email: identity.email, password: '', provider })
    return c.json(tokenAnswer(state, created, true), 201)
  })

  app.post('/api/v1/auth/refresh', async (c) => {
    const session = state.sessions.redeem(requiredText(await bodyOf(c), 'refresh_token'))
    const account = session && state.accounts.byId(session.userId)
    if (!account) throw new Refusal(401, 'invalid_refresh_token')
    return c.json(tokenAnswer(state, account, false, session))
  })

  app.post('/api/v1/auth/logout', async (c) => {
    const session = state.sessions.redeem(requiredText(await bodyOf(c), 'refresh_token'))
    if (session) session.isEnded = true
    return c.body(null, 204)
  })

  app.get('/api/v1/auth/me', (c) => {
    const account = requiredAccount(c, state)
    return c.json({
      user_id: account.userId,
      account_name: account.accountName,
      email: account.email,
      display_name: account.displayName,
      locale: account.defaultLocale,
      default_locale: account.defaultLocale,
      account_scope: 'reader',
      native_locale: account.nativeLocale,
      native_locale_confirmed: true,
      personal_author_collection_id: '',
      roles: ['reader'],
      has_password: account.password !== '',
      age_band: account.ageBand,
    })
  })
}

/** A code proves the address, so it may also open an account that is not there yet. */
function loginWithCode(c: Context, state: State, body: Body): Response {
  const email = requiredText(body, 'identifier').trim().toLowerCase()
  const code = textIn(body, 'verification_code')
  if (!state.codes.isRight(email, 'login', code)) throw new Refusal(400, 'invalid_verification_code')
  const account = state.accounts.byIdentifier(email)
  // The code has to serve again once the reader has agreed.
  if (!account) checkConsent(body)
  state.codes.use(email, 'login', code)
  return c.json(tokenAnswer(state, account ?? createAccount(state, body, { email, password: '' }), !account))
}

interface Credentials {
  readonly email: string
  readonly password: string
  readonly provider?: string
}

function createAccount(state: State, body: Body, credentials: Credentials): Account {
  const defaultLocale = textIn(body, 'default_locale') || textIn(body, 'locale') || 'zh-Hans'
  const account = state.accounts.add({
    ...credentials,
    displayName: textIn(body, 'display_name').trim() || credentials.email.replace(/@.*/, ''),
    defaultLocale,
    nativeLocale: textIn(body, 'native_locale') || defaultLocale,
    ageBand: textIn(body, 'age_band'),
  })
  acknowledgeAtStart(state, account, textIn(body, 'personalization_notice_version'))
  return account
}

function withIdentity({ accounts }: State, account: Account, provider: string, address: string): Account {
  if (account.identities.some((identity) => identity.provider === provider)) return account
  return accounts.change(account.userId, { identities: [...account.identities, newIdentity(provider, address)] })
}

function tokenAnswer(state: State, account: Account, created = false, session?: Session) {
  if (account.ageBand.status === 'under_16') throw new Refusal(403, 'account_age_restricted')
  return {
    ...state.sessions.open(account.userId, session),
    user: { user_id: account.userId, age_band: account.ageBand },
    account_created: created,
  }
}

export function checkedPassword(password: string): string {
  if (password.length < shortestPassword) throw new Refusal(400, 'invalid_value', { field: 'password' })
  return password
}

function checkConsent(body: Body): void {
  if (body.terms_accepted !== true) throw new Refusal(400, 'terms_acceptance_required')
  checkAgeAnswer(body)
  if (textIn(body, 'age_band') === 'under_16') throw new Refusal(403, 'age_band_below_minimum')
}

export function checkAgeAnswer(body: Body): void {
  const band = requiredText(body, 'age_band')
  if (!['under_16', 'teen_16_17', 'adult'].includes(band))
    throw new Refusal(400, 'invalid_value', { field: 'age_band' })
  if (band === 'teen_16_17' && body.guardian_consent_declared !== true) {
    throw new Refusal(403, 'guardian_consent_required')
  }
}

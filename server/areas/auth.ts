import type { Account } from '../accounts'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'

export const authArea: Area = (app, state) => {
  app.post('/api/v1/auth/login', async (c) => {
    const body = await bodyOf(c)
    const identifier = requiredText(body, 'identifier')
    const password = textIn(body, 'password')
    if (textIn(body, 'verification_code') !== '') throw new Refusal(400, 'invalid_verification_code')
    if (password === '') throw new Refusal(400, 'password_or_verification_code_required')
    const account = state.accounts.byIdentifier(identifier)
    if (account?.password !== password) throw new Refusal(401, 'invalid_credentials')
    return c.json(tokenAnswer(state, account, false))
  })

  app.post('/api/v1/auth/register', async (c) => {
    const body = await bodyOf(c)
    const email = requiredText(body, 'email').trim().toLowerCase()
    const password = requiredText(body, 'password')
    checkConsent(body)
    if (state.accounts.byIdentifier(email)) throw new Refusal(409, 'conflict')
    const defaultLocale = textIn(body, 'default_locale') || 'zh-Hans'
    const account = state.accounts.add({
      email,
      password,
      displayName: textIn(body, 'display_name').trim() || email.replace(/@.*/, ''),
      defaultLocale,
      nativeLocale: textIn(body, 'native_locale') || defaultLocale,
      ageBand: textIn(body, 'age_band'),
    })
    return c.json(tokenAnswer(state, account, true), 201)
  })

  app.post('/api/v1/auth/refresh', async (c) => {
    const userId = state.sessions.redeem(requiredText(await bodyOf(c), 'refresh_token'))
    const account = userId === null ? null : state.accounts.byId(userId)
    if (!account) throw new Refusal(401, 'invalid_refresh_token')
    return c.json(tokenAnswer(state, account, false))
  })

  app.post('/api/v1/auth/logout', async (c) => {
    state.sessions.redeem(requiredText(await bodyOf(c), 'refresh_token'))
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
      has_password: true,
      age_band: ageBand(account),
    })
  })

  app.get('/api/v1/auth/profile', (c) => {
    const account = requiredAccount(c, state)
    return c.json({
      user_id: account.userId,
      account_name: account.accountName,
      email: account.email,
      display_name: account.displayName,
      avatar_url: null,
      bio: '',
      default_locale: account.defaultLocale,
      interface_locale: '',
      content_locale: '',
      region_code: '',
      timezone: '',
      birth_date: null,
      gender: '',
      pending_change_request: null,
    })
  })
}

const ageBand = (account: Account) => ({
  status: account.ageBand,
  source: 'self_declared',
  question_pending: false,
  self_change_allowed_to: [],
})

const tokenAnswer = (state: State, account: Account, created: boolean) => ({
  ...state.sessions.open(account.userId),
  user: { user_id: account.userId, age_band: ageBand(account) },
  account_created: created,
})

function checkConsent(body: Body): void {
  if (body.terms_accepted !== true) throw new Refusal(400, 'terms_acceptance_required')
  const band = requiredText(body, 'age_band')
  if (band === 'under_16') throw new Refusal(403, 'age_band_below_minimum')
  if (band === 'teen_16_17' && body.guardian_consent_declared !== true) {
    throw new Refusal(403, 'guardian_consent_required')
  }
}

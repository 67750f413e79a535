/*
 * Runs AuthApi against an in-process server that is built anew for each test, so what is sent,
 * what comes back and what the server then holds can be checked together. Two clients share that
 * server: one has no session, the other is signed in as the test reader. A test acts through one
 * of them, then looks at the newest logged request, or takes the newest code from the server's
 * state and sends it back. The handler for expired sessions is static on ApiClient, so it is set
 * before each test and removed after it.
 */
import { inspect } from 'node:util'
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ApiClient } from '../../net/api-client'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { signedInHttp, testReader } from '../test-account'
import { AuthApi } from './auth-api'
import type { LoginRequest } from './auth-requests'
import { AuthUser } from './auth-user'

beforeAll(async () => void (await provideTexts()))

const email = 'new@varnel.example'
const adult = { status: 'adult', guardianConsentDeclared: false } as const
const terms = { termsAccepted: true, ageBand: adult }
/**
 * One spy for the whole module, so its calls pile up until they are cleared, after each test and
 * in the middle of some.
 */
const expired = vi.fn()

let server: LocalServer
let guest: AuthApi
let reader: AuthApi

/**
 * Only the newest request counts, so this has to be read before the client sends anything else.
 */
const lastBody = () => server.log.at(-1)?.body
/**
 * Throws when no code has been sent yet, so a code must be requested or placed in the state first.
 */
const lastCode = () => server.state.codes.sent.at(-1)!.code

beforeEach(() => {
  server = createLocalServer()
  guest = new AuthApi(testHttp(server.fetch))
  reader = new AuthApi(signedInHttp(server))
  ApiClient.sessionExpiredHandler = expired
})
afterEach(() => {
  // The handler would outlive the clients of this test, being a static field.
  ApiClient.sessionExpiredHandler = null
  vi.clearAllMocks()
})

describe('an account', () => {
  // The blank display name is trimmed to nothing and left out, which is why the expected body
  // below has no display_name.
  const newcomer = { ...terms, email, password: 'long enough', displayName: ' ', defaultLocale: 'en' }

  it('is opened with a code and found again by its password', async () => {
    const { retryAfterSeconds } = await guest.requestVerificationCode(email, 'en', 'register')
    expect(retryAfterSeconds).toBe(60)
    await expect(guest.register({ ...newcomer, verificationCode: '0' })).rejects.toMatchObject({
      code: 'invalid_verification_code',
    })
    // The refused try with "0" has not used up the code that was sent.
    const token = await guest.register({ ...newcomer, verificationCode: lastCode() })
    expect(lastBody()).toEqual({
      email,
      terms_accepted: true,
      age_band: 'adult',
      age_question_version: 'age-question-v1',
      personalization_notice_version: 'personalization-notice-v1',
      password: 'long enough',
      verification_code: lastCode(),
      verification_channel: 'email',
      default_locale: 'en',
    })
    expect(token).toMatchObject({ accountCreated: true, ageBand: { status: 'adult', source: 'self_declared' } })
    expect(await guest.login({ identifier: email, password: 'long enough' })).toMatchObject({ userId: token.userId })
    // The code is put straight into the server's state. With a fresh one, the second registration
    // fails for the taken address and not for a used code.
    server.state.codes.send(email, 'register')
    await expect(guest.register({ ...newcomer, verificationCode: lastCode() })).rejects.toMatchObject({
      code: 'conflict',
      params: { reason_code: 'account_identifier_already_registered' },
    })
  })

  it('is opened by a code sign-in once terms and age are given, with the same code', async () => {
    // An empty locale is left out of the request, not sent as an empty text.
    await guest.requestVerificationCode(email, '', 'login')
    const request = { identifier: email, verificationCode: lastCode() }
    // This refusal must leave the code usable: the next line sends the same one again, with terms
    // and age added.
    await expect(guest.login(request)).rejects.toMatchObject({ code: 'terms_acceptance_required' })
    expect(await guest.login({ ...request, ...terms })).toMatchObject({ accountCreated: true })
    // Now the code has served, so repeating the first request fails for another reason than
    // before.
    await expect(guest.login(request)).rejects.toMatchObject({ code: 'invalid_verification_code' })
  })

  it('is opened through a provider that vouches for the reader', async () => {
    expect(await guest.oauthProviders().ask()).toContainEqual({ provider: 'google', enabled: false })
    server.state.identityProvider.enabled = { google: true }
    const idToken = server.state.identityProvider.issueIdToken({ provider: 'google', email })
    const request = { provider: 'google', idToken, locale: 'en' }
    // One ID token serves all three calls. Terms are asked for only while no account exists: the
    // last call leaves them out and finds the account made by the second.
    await expect(guest.oauthLogin(request)).rejects.toMatchObject({ code: 'terms_acceptance_required' })
    expect(await guest.oauthLogin({ ...request, ...terms })).toMatchObject({ accountCreated: true })
    expect(await guest.oauthLogin(request)).toMatchObject({ accountCreated: false })
  })

  it('gets a new password by a code, which signs every device out', async () => {
    // The channel comes from the server's answer and is handed back with the code.
    const { channel } = await guest.requestPasswordReset(testReader.email, 'en')
    await guest.confirmPasswordReset(testReader.email, 'a new secret', channel, lastCode())
    await guest.login({ identifier: testReader.email, password: 'a new secret' })
    // The reader's session was opened before the reset and is refused, though the new password has
    // just worked for the guest.
    await expect(reader.me().ask()).rejects.toMatchObject({ code: 'session_inactive' })
  })

  it('is read with what the server leaves open', async () => {
    const user = await reader.me().ask()
    expect(user).toMatchObject({ userId: testReader.userId, hasPassword: true, ageBand: { status: 'adult' } })
    expect(user.passwordIdentifier).toBe(testReader.email)
    // Read without a server: the text "true" is no boolean and gives null rather than a guess, and
    // the blank role is dropped.
    expect(AuthUser({ has_password: 'true', roles: ['a', ' '] })).toMatchObject({
      hasPassword: null,
      ageBand: null,
      roles: ['a'],
    })
  })
})

// The first answer has no error object, so the message is the status text. The second has one, so
// its own message stays although a password stands beside it.
it.each([
  [{ detail: [{ input: { password: 'secret' } }] }, 'Unprocessable Entity'],
  [{ error: { code: 'invalid_value', message: 'No' }, received: { password: 'secret' } }, 'No'],
])('a failure never repeats a password that the server sent back in %j', async (answer, message) => {
  const fetch = async () => Response.json(answer, { status: 422, statusText: 'Unprocessable Entity' })
  // The rejection is turned into a value so that its whole content can be looked through. A
  // sign-in that succeeded would fail the next check.
  const failure = await new AuthApi(testHttp(fetch)).login({ identifier: 'a', password: 'secret' }).catch((e) => e)
  expect(failure).toMatchObject({ httpStatus: 422, message })
  // By default inspect stops a few levels down and would hide a password nested deeper.
  expect(inspect(failure, { depth: 9 })).not.toContain('secret')
})

describe('a sign-in sends', () => {
  const locales = { defaultLocale: 'en', nativeLocale: '' }

  it.each<[string, Partial<LoginRequest>, object]>([
    ['only the password with a password', { ...terms, ...locales, password: 'secret' }, { password: 'secret' }],
    [
      'no consent that was not given with a code',
      { ...locales, verificationCode: '1', termsAccepted: false },
      { verification_code: '1', verification_channel: 'email', default_locale: 'en' },
    ],
  ])('%s', async (_case, request, expected) => {
    // Whether the sign-in succeeds does not matter here, only the body that reached the server.
    await guest.login({ identifier: 'a', ...request }).catch(() => null)
    expect(lastBody()).toEqual({ identifier: 'a', ...expected })
  })
})

describe('the signed-in reader', () => {
  it('proves an address with a code that only they can ask for', async () => {
    // Binding needs a token, which the guest lacks: the call fails with 401 before anything is
    // sent, as the empty log shows.
    await expect(guest.requestVerificationCode(email, 'en', 'bind_identity')).rejects.toMatchObject({ httpStatus: 401 })
    expect(server.log).toHaveLength(0)
    await reader.requestVerificationCode(email, 'en', 'bind_identity')
    const request = { email, verificationCode: lastCode() }
    // Forgets whatever the guest's refused request may have reported, so the check below is about
    // the wrong password alone.
    expired.mockClear()
    await expect(reader.bindIdentity({ ...request, currentPassword: 'wrong' })).rejects.toMatchObject({
      code: 'invalid_credentials',
    })
    expect(expired).not.toHaveBeenCalled()
    // The code still serves after the try with the wrong password.
    const bound = await reader.bindIdentity({ ...request, currentPassword: testReader.password })
    expect(bound).toMatchObject({ displayIdentifier: email, status: 'active' })
    await reader.unlinkIdentity(bound.identityId, testReader.password)
    expect(await reader.identityBindings().ask()).toHaveLength(1)
  })

  it('sees and ends other sessions, also by changing the password', async () => {
    // Opens a second session for the same account, so the list holds the reader's own and one
    // other.
    server.state.sessions.open(testReader.userId)
    const [current, other] = await reader.sessions().ask()
    expect([current?.isCurrent, other?.isCurrent]).toEqual([true, false])
    await reader.revokeSession(other!.sessionId)
    // The other session has just been revoked, so a third is opened. It is the one that the
    // password change ends, which gives a count of 1 and the statuses active, revoked, revoked.
    server.state.sessions.open(testReader.userId)
    const change = { identifier: testReader.email, newPassword: 'a new secret', currentPassword: testReader.password }
    expired.mockClear()
    // Makes the next change fail with a 401 that speaks of the password. It must not be taken for
    // an ended session, and the same request succeeds right after.
    server.next('/api/v1/auth/password/change', { status: 401, code: 'invalid_credentials' })
    await expect(reader.changePassword(change)).rejects.toMatchObject({ code: 'invalid_credentials' })
    expect(expired).not.toHaveBeenCalled()
    expect(await reader.changePassword(change)).toEqual({ revokedSessionCount: 1 })
    expect((await reader.sessions().ask()).map(({ status }) => status)).toEqual(['active', 'revoked', 'revoked'])
  })

  it('becomes younger alone, and is told when that ends the account', async () => {
    const teen = { status: 'teen_16_17', guardianConsentDeclared: true } as const
    expect(await reader.updateAgeBand(teen)).toEqual({ accountRestricted: false })
    // Going back from 16 or 17 to adult is refused, while the steps downwards before and after it
    // are accepted.
    await expect(reader.updateAgeBand(adult)).rejects.toMatchObject({ code: 'age_band_change_requires_support' })
    const child = { status: 'under_16', guardianConsentDeclared: true } as const
    expect(await reader.updateAgeBand(child)).toEqual({ accountRestricted: true })
    // Consent was declared in the answer, yet for this age band it is not sent.
    expect(lastBody()).toEqual({ age_band: 'under_16', age_question_version: 'age-question-v1' })
  })

  it('deletes the account, by a provider’s word instead of the password', async () => {
    const credential = { identityToken: 'id', nonce: 'n', authorizationCode: null, fullName: null }
    const request = { confirmation: 'delete_account', currentPassword: testReader.password }
    // The request holds a password as well, but the Apple credential takes its place: the body
    // below has no current_password, and the two null fields are gone too.
    await expect(reader.deleteAccount({ ...request, appleCredential: credential })).rejects.toMatchObject({
      code: 'reauthentication_required',
    })
    expect(lastBody()).toEqual({
      oauth_provider: 'apple',
      oauth_credential: { id_token: 'id', nonce: 'n' },
      confirmation: 'delete_account',
    })
    await reader.deleteAccount(request)
    expect(server.state.accounts.byIdentifier(testReader.email)).toBeNull()
  })

  it('does not believe in a deletion that the server does not confirm', async () => {
    // The status differs from the expected "deleted" only by its capital letter, and that is
    // enough to refuse it.
    const answer = async () => Response.json({ status: 'Deleted' })
    const api = new AuthApi(testHttp(answer, { tokenProvider: () => 't' }))
    await expect(api.deleteAccount({ confirmation: 'delete_account' })).rejects.toMatchObject({ code: 'unknown_error' })
  })
})

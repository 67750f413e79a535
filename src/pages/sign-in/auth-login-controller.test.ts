import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { AgeBandStatus } from '../../api/auth/age-band'
import { SafetyTarget } from '../../api/safety/safety-target'
import { testReader } from '../../api/test-account'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { blankPage, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { SecureCredentialStorageException } from '../../core/storage/credential-entry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { destination } from '../../navigation/route'
import { requestGoogleIdToken } from '../../platform/google-sign-in'
import { i18nService } from '../../text/i18n-service'
import { AuthLoginController } from './auth-login-controller'
import * as loginPage from './auth-login-page'

vi.mock('../../platform/google-sign-in', () => ({ googleSignInAvailable: true, requestGoogleIdToken: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

const email = 'new@varnel.example'
const password = 'ink-and-paper'
const loginPath = '/api/v1/auth/login'
const registerPath = '/api/v1/auth/register'
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, {
    '/login': async () => loginPage,
    '/explore': blankPage,
    '/onboarding': blankPage,
    '/safety': blankPage,
  })
})

async function openSignIn(redirect?: AuthLoginRedirect): Promise<AuthLoginController> {
  void navigator.push('/login', redirect)
  const entry = navigator.top.peek()!
  await vi.waitFor(() => expect(entry.controller).not.toBeNull(), { interval: 1 })
  entry.controller!.markShown()
  return entry.controller as AuthLoginController
}

function fillIn({ form }: AuthLoginController, entries: Partial<Record<'identifier' | 'password' | 'code', string>>) {
  for (const [name, text] of Object.entries(entries)) form[name as keyof typeof entries].value = text
}

async function openRegistration(redirect?: AuthLoginRedirect): Promise<AuthLoginController> {
  const controller = await openSignIn(redirect)
  controller.selectMode('register')
  fillIn(controller, { identifier: email, password })
  await controller.sendVerificationCode()
  fillIn(controller, { code: server.state.codes.sent.at(-1)!.code })
  controller.setTermsAccepted(true)
  return controller
}

async function answerSheet(answer?: unknown) {
  await vi.waitFor(() => expect(navigator.top.peek()?.kind).toBe('sheet'), { interval: 1 })
  navigator.pop(answer)
}

const answerAge = (status: AgeBandStatus) => answerSheet({ status, guardianConsentDeclared: false })

const target = new SafetyTarget('user', 'somebody')
const sent = (path: string) => server.log.filter((request) => request.path === path).length
const openPages = () => navigator.pages.map(({ name }) => name)

describe('signing in', () => {
  it('leads back into the sheet that the reader came from', async () => {
    void navigator.push('/explore')
    void navigator.show({ kind: 'sheet', name: 'comments', view: () => null })
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader@varnel.example', password: 'paper-and-ink' })
    await controller.submit()
    expect([openPages(), navigator.top.peek()?.name]).toEqual([['/', '/explore'], 'comments'])
  })

  it('leads back to where the reader was, and on to what they wanted', async () => {
    void navigator.push('/explore')
    const onSignedIn = vi.fn()
    const controller = await openSignIn(new AuthLoginRedirect(destination('/safety', target), { onSignedIn }))
    fillIn(controller, { identifier: ' reader@varnel.example ', password: 'paper-and-ink' })
    await controller.submit()
    expect(openPages()).toEqual(['/', '/explore', '/safety'])
    expect([storage.userId, navigator.topPage.value?.args]).toEqual([testReader.userId, target])
    expect(onSignedIn).toHaveBeenCalledOnce()
  })

  it('leads on from a page to the same page of something else', async () => {
    void navigator.push('/safety', new SafetyTarget('user', 'another'))
    const controller = await openSignIn(new AuthLoginRedirect(destination('/safety', target)))
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    await controller.submit()
    expect([openPages(), navigator.topPage.value?.args]).toEqual([['/', '/safety', '/safety'], target])
  })

  it('does not follow the redirect of another account', async () => {
    const controller = await openSignIn(new AuthLoginRedirect(destination('/safety'), { expectedUserId: 'user-9' }))
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    await controller.submit()
    expect(openPages()).toEqual(['/'])
  })

  it('shows why it was refused, and keeps what was typed', async () => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-tea' })
    await controller.submit()
    expect(controller.errorMessage).toBe('Wrong account or password')
    expect([controller.submission.value, controller.form.password.value]).toEqual([null, 'paper-and-tea'])
  })

  it.each(['another account signed in', 'the page was left'])('is dropped when meanwhile %s', async (event) => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    server.next(loginPath, { delayMs: 30 })
    const submitted = controller.submit()
    if (event === 'the page was left') navigator.back()
    else
      storage.saveAuthToken({
        userId: 'user-9',
        accessToken: 'a',
        expiresAt: '',
        refreshToken: 'r',
        refreshExpiresAt: '',
      })
    await submitted
    expect(storage.userId).toBe(event === 'the page was left' ? null : 'user-9')
  })

  it('waits three seconds for the language of the account', async () => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    server.next('/api/v1/auth/profile', { delayMs: 60_000 })
    vi.useFakeTimers({ shouldAdvanceTime: true })
    const submitted = controller.submit()
    await vi.advanceTimersByTimeAsync(3100)
    await submitted
    vi.useRealTimers()
    expect(openPages()).toEqual(['/'])
  })

  it('brings the language of the account once the server is back', async () => {
    const network = new EventTarget()
    vi.stubGlobal('addEventListener', network.addEventListener.bind(network))
    const { localeTag } = find(i18nService)
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    server.next('/api/v1/auth/profile', { status: 503, times: 'always' })
    await controller.submit()
    expect([openPages(), localeTag.value]).toEqual([['/'], 'en'])
    server.recover()
    network.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(localeTag.value).toBe('zh-Hans'))
    vi.unstubAllGlobals()
  })

  it('says so when the session has ended before the app opens', async () => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    server.next('/api/v1/auth/profile', { delayMs: 20 })
    const submitted = controller.submit()
    await vi.waitFor(() => expect(sent('/api/v1/auth/profile')).toBe(1), { interval: 1 })
    storage.clearAuthToken()
    await submitted
    expect([openPages(), controller.errorMessage]).toEqual([['/', '/login'], 'That didn’t work. Try again later.'])
  })

  it('leaves nobody half signed in when the device cannot keep the session', async () => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: 'reader', password: 'paper-and-ink' })
    vi.spyOn(storage, 'flushSecrets').mockRejectedValueOnce(new SecureCredentialStorageException())
    await controller.submit()
    expect([storage.hasStoredSession, openPages()]).toEqual([false, ['/', '/login']])
    expect(controller.errorMessage).toContain('free some space')
  })
})

describe('a new account', () => {
  it('is opened with a code and an age, and begins with its first minutes', async () => {
    void navigator.push('/explore')
    const controller = await openRegistration(new AuthLoginRedirect(destination('/safety')))
    const submitted = controller.submit()
    await answerAge(AgeBandStatus.adult)
    await submitted
    expect([openPages(), storage.onboardingPending]).toEqual([['/onboarding'], true])
    expect(server.state.accounts.byIdentifier(email)?.userId).toBe(storage.userId)
  })

  it('leads back after its first minutes to where the reader was', async () => {
    void navigator.push('/explore')
    const submitted = (await openRegistration()).submit()
    await answerAge(AgeBandStatus.adult)
    await submitted
    expect(navigator.top.peek()?.args).toMatchObject({ destination: { name: '/explore' } })
  })

  it('waits for its code also when the device ends the app meanwhile', async () => {
    await openRegistration()
    const { form, panel } = new AuthLoginController(null)
    expect([panel.value.mode, form.identifier.value, form.credentialMode.value]).toEqual([
      'register',
      email,
      'verificationCode',
    ])
  })

  it('is not opened for who is too young: they read on as guests', async () => {
    const controller = await openRegistration()
    const submitted = controller.submit()
    await answerAge(AgeBandStatus.under16)
    await submitted
    expect([openPages(), sent(registerPath)]).toEqual([['/'], 0])
  })

  it('asks for the age of each address', async () => {
    const controller = await openRegistration()
    server.next(registerPath, { status: 400 })
    const refused = controller.submit()
    await answerAge(AgeBandStatus.adult)
    await refused
    fillIn(controller, { identifier: 'child@varnel.example', code: '123456' })
    const submitted = controller.submit()
    await answerAge(AgeBandStatus.under16)
    await submitted
    expect([openPages(), sent(registerPath)]).toEqual([['/'], 1])
  })

  it('is signed in to when the answer to its registration was lost', async () => {
    const controller = await openRegistration()
    server.next(registerPath, { drop: 'answer' })
    const lost = controller.submit()
    await answerAge(AgeBandStatus.adult)
    await lost
    expect([controller.errorMessage, storage.hasStoredSession]).toEqual([expect.stringMatching(/./), false])
    // Nobody asks how old the reader is again.
    for (const trouble of [{ drop: 'request' }, { status: 429 }] as const) {
      server.next('/api/v1/auth/login', trouble)
      await controller.submit()
    }
    await controller.submit()
    expect([storage.userId, openPages()]).toEqual([server.state.accounts.byIdentifier(email)?.userId, ['/onboarding']])
  })

  it('comes of a code for an unknown address once the reader agrees', async () => {
    const controller = await openSignIn()
    controller.expandForm()
    fillIn(controller, { identifier: email })
    controller.selectCredentialMode('verificationCode')
    await controller.sendVerificationCode()
    fillIn(controller, { code: server.state.codes.sent.at(-1)!.code })
    const putOff = controller.submit()
    await answerSheet()
    await putOff
    expect([controller.errorMessage, storage.hasStoredSession]).toEqual(['', false])
    const agreed = controller.submit()
    await answerSheet(true)
    await answerAge(AgeBandStatus.adult)
    await agreed
    expect(storage.userId).toBe(server.state.accounts.byIdentifier(email)?.userId)
  })
})

describe('an account elsewhere', () => {
  beforeEach(() => {
    server.state.identityProvider.enabled = { google: true, apple: true }
  })

  it('is offered where server and device know it, and opens an account', async () => {
    const controller = await openSignIn()
    await vi.waitFor(() => expect(controller.providers.value).toEqual(['google']), { interval: 1 })
    const idToken = server.state.identityProvider.issueIdToken({ provider: 'google', email })
    vi.mocked(requestGoogleIdToken).mockResolvedValueOnce(idToken)
    const signedIn = controller.signInWith('google')
    await answerAge(AgeBandStatus.adult)
    await signedIn
    expect(storage.userId).toBe(server.state.accounts.byIdentifier(email)?.userId)
  })

  it.each([
    ['nothing when the reader closed its window', null, ''],
    ['that it did not work when the server does not trust it', 'forged', 'Google'],
  ])('says %s', async (_, idToken, message) => {
    const controller = await openSignIn()
    vi.mocked(requestGoogleIdToken).mockResolvedValueOnce(idToken)
    await controller.signInWith('google')
    expect(controller.errorMessage).toContain(message)
    expect([controller.errorMessage === '', controller.submission.value]).toEqual([message === '', null])
  })
})

describe('the panel', () => {
  it('goes back step by step before the page does, but not while something is sent', async () => {
    const controller = await openSignIn()
    controller.expandForm()
    controller.selectMode('register')
    server.next('/api/v1/auth/verification-codes', { delayMs: 20 })
    fillIn(controller, { identifier: email })
    const sending = controller.sendVerificationCode()
    navigator.back()
    expect(controller.panel.value.mode).toBe('register')
    await sending
    navigator.back()
    expect(controller.panel.value).toEqual({ mode: 'login', formExpanded: true })
    navigator.back()
    navigator.back()
    expect(openPages()).toEqual(['/'])
  })

  it('counts down until the next code may be sent', async () => {
    const controller = await openSignIn()
    fillIn(controller, { identifier: email })
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
    await controller.sendVerificationCode()
    vi.advanceTimersByTime(20_000)
    expect([controller.codes.retrySeconds.value, controller.canSendVerificationCode.value]).toEqual([40, false])
    controller.form.identifier.value = 'other@varnel.example'
    expect(controller.canSendVerificationCode.value).toBe(true)
    controller.form.identifier.value = email
    vi.advanceTimersByTime(40_000)
    expect(controller.canSendVerificationCode.value).toBe(true)
    vi.useRealTimers()
  })
})

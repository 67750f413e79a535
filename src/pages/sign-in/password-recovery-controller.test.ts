import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { inNoTime, openTestPage, startTestDevice } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import { VarnelInlineError } from '../../text/inline-error'
import type { AuthLoginController } from './auth-login-controller'
import * as loginPage from './auth-login-page'
import type { PasswordRecoveryController } from './password-recovery-controller'
import * as recoveryPage from './password-recovery-page'

let server: LocalServer
let signIn: AuthLoginController
let controller: PasswordRecoveryController

beforeEach(async () => {
  server = createLocalServer()
  await startTestDevice(server.fetch, {
    '/login': async () => loginPage,
    '/login/password-recovery': async () => recoveryPage,
  })
  signIn = await openTestPage<AuthLoginController>('/login')
  signIn.form.identifier.value = ' reader '
  signIn.form.password.value = 'forgotten'
  void signIn.openPasswordRecovery()
  const entry = navigator.top.peek()!
  await vi.waitFor(() => expect(entry.controller).not.toBeNull(), { interval: 1 })
  controller = entry.controller as PasswordRecoveryController
})

const errors = () => [
  controller.requestError.value && VarnelInlineError.value(controller.requestError.value),
  controller.sending.words,
]

it('sets a new password with a code, and ends on a clean form to sign in with it', async () => {
  expect(controller.identifier.value).toBe('reader')
  await controller.requestReset()
  controller.newPassword.value = 'tea-and-paper'
  controller.confirmation.value = 'tea-and-paper'
  expect(controller.canSubmit.value).toBe(false)
  controller.code.value = '000000x'
  await controller.submit()
  expect([errors(), controller.newPassword.value]).toEqual([
    [null, 'This code is wrong or has expired'],
    'tea-and-paper',
  ])
  controller.code.value = server.state.codes.sent.at(-1)!.code
  await controller.submit()
  expect([server.state.accounts.byId(testReader.userId)?.password, navigator.currentRoute]).toEqual([
    'tea-and-paper',
    '/login',
  ])
  expect(signIn.form.entries).toEqual({ identifier: 'reader', password: '', code: '' })
  expect(signIn.hasNewPassword.value).toBe(true)
})

it('knows a new password by trying it when the answer was lost', async () => {
  await controller.requestReset()
  controller.code.value = server.state.codes.sent.at(-1)!.code
  controller.newPassword.value = controller.confirmation.value = 'tea-and-paper'
  server.next('/api/v1/auth/password-reset/confirm', { drop: 'answer' })
  await controller.submit()
  expect([controller.sending.words, navigator.currentRoute]).toEqual([null, '/login'])
})

it('takes a code for the address alone that it went to', async () => {
  await controller.requestReset()
  controller.identifier.value = 'other@varnel.example'
  expect(controller.isCodeSent.value).toBe(false)
  controller.identifier.value = 'reader'
  expect(controller.isCodeSent.value).toBe(true)
})

it('stays where it is when no code went out', async () => {
  server.next('/api/v1/auth/password-reset/request', { status: 503, times: 'always' })
  await inNoTime(controller.requestReset)
  expect([controller.isCodeSent.value, errors()]).toEqual([
    false,
    ['We’re having trouble right now. Try again later.', null],
  ])
})

it.each([
  ['1234567', '', 'tooShort'],
  ['👨‍👩‍👧1234567', '', null],
  ['12345678', '1234', 'mismatch'],
  ['12345678', '12345678', null],
])('%s and %s: %s', (password, confirmation, validation) => {
  controller.newPassword.value = password
  controller.confirmation.value = confirmation
  expect(controller.validation.value).toBe(validation)
})

import { beforeEach, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { authApi } from '../../api/auth/auth-api'
import { testReader } from '../../api/test-account'
import { startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { VarnelInlineError } from '../../text/inline-error'
import { PasswordRecoveryController } from './password-recovery-controller'

let server: LocalServer
let controller: PasswordRecoveryController

beforeEach(async () => {
  server = createLocalServer()
  await startTestDevice(server.fetch)
  controller = new PasswordRecoveryController(find(authApi), find(i18nService))
  controller.identifier.value = ' reader '
})

const errors = () =>
  [controller.requestError, controller.submitError].map(({ value }) => value && VarnelInlineError.value(value))

it('sets a new password with a code', async () => {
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
  expect([controller.isDone.value, controller.newPassword.value, errors()]).toEqual([true, '', [null, null]])
  expect(server.state.accounts.byId(testReader.userId)?.password).toBe('tea-and-paper')
})

it('stays where it is when no code went out', async () => {
  server.next('/api/v1/auth/password-reset/request', { status: 503 })
  await controller.requestReset()
  expect([controller.channel.value, errors()]).toEqual([null, ['The service is not available right now', null]])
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

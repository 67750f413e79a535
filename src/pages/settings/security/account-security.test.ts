import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { authApi } from '../../../api/auth/auth-api'
import { testReader } from '../../../api/test-account'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../../common/test-device'
import { find } from '../../../core/registry'
import { accountFiles } from '../../../core/storage/account-files'
import { type LocalStorageService, localStorageService } from '../../../core/storage/local-storage-service'
import { Failure } from '../../../platform/failure'
import { AccountDeletion } from './account-deletion'
import type { AccountSecurityController } from './account-security-controller'
import type { BindIdentityController } from './bind-identity-controller'
import type { ChangePasswordController } from './change-password-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const page = '/profile/settings/account-security'
const { userId, email, password } = testReader
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  server = createLocalServer()
  const pages = {
    '/login': blankPage,
    [page]: () => import('./account-security-page'),
    [`${page}/bind-identity`]: () => import('./bind-identity-page'),
    [`${page}/change-password`]: () => import('./change-password-page'),
  }
  storage = await startTestDevice(server.fetch, pages)
  await signInTestReader(storage)
})

class NoRoom extends Failure {}

const signIn = (secret: string) => find(authApi).login({ identifier: email, password: secret })

it('signs out another device, also when the answer is lost', async () => {
  await signIn(password)
  const security = await openTestPage<AccountSecurityController>(page)
  await vi.waitFor(() => expect(security.devices.value).toHaveLength(2))
  expect(security.devices.value[0]?.isCurrent).toBe(true)
  server.next('/api/v1/auth/sessions/', { drop: 'answer' })
  await inNoTime(() => security.revocation.run(security.devices.value[1]!.sessionId))
  await security.refresh()
  expect([security.devices.value.length, security.revocation.words]).toEqual([1, null])
})

it('knows a changed password by trying it when the answer was lost', async () => {
  const form = await openTestPage<ChangePasswordController>(`${page}/change-password`)
  await vi.waitFor(() => expect(form.account.value).not.toBeNull())
  form.currentPassword.value = password
  form.newPassword.value = 'short'
  expect(form.validation.value).toBe('tooShort')
  form.newPassword.value = form.confirmation.value = 'ink-and-paper'
  server.next('/api/v1/auth/password/change', { drop: 'answer' })
  await form.submit()
  expect([form.result.value?.revokedSessionCount, form.sending.words]).toEqual([0, null])
  await expect(signIn(password)).rejects.toThrow()
})

it('says what the server says when the old password is wrong', async () => {
  const form = await openTestPage<ChangePasswordController>(`${page}/change-password`)
  await vi.waitFor(() => expect(form.account.value).not.toBeNull())
  form.currentPassword.value = 'wrong'
  form.newPassword.value = form.confirmation.value = 'ink-and-paper'
  await form.submit()
  expect([form.result.value, form.sending.words]).toEqual([null, expect.any(String)])
})

it('adds an address once its code and the password are right', async () => {
  const account = server.state.accounts.byId(userId)!
  server.state.accounts.change(userId, { identities: account.identities.slice(0, 0) })
  const form = await openTestPage<BindIdentityController>(`${page}/bind-identity`)
  form.email.value = ' second@varnel.example '
  await form.code.send()
  expect(form.code.sender.retrySeconds.value).toBeGreaterThan(0)
  await form.submit()
  expect(form.sending.words).not.toBeNull()
  form.code.text.value = server.state.codes.sent.at(-1)!.code
  form.password.value = password
  await form.submit()
  expect(server.state.accounts.byId(userId)?.identities.map(({ address }) => address)).toEqual([
    'second@varnel.example',
  ])
})

async function deleteAccount(secret: string) {
  const deletion = new AccountDeletion([])
  deletion.confirmation.value = ' delete_account '
  deletion.password.value = secret
  return [await inNoTime(deletion.run), deletion.sending.words]
}

it('keeps the account when the password is wrong', async () => {
  expect(await deleteAccount('wrong')).toEqual([false, expect.any(String)])
  expect([server.state.accounts.byId(userId)?.userId, storage.userId]).toEqual([userId, userId])
})

it('does not take an ended session for the end of the account', async () => {
  const deletion = new AccountDeletion([])
  deletion.confirmation.value = 'delete_account'
  deletion.password.value = 'wrong'
  server.next('/api/v1/auth/account', { drop: 'answer' })
  await inNoTime(deletion.run)
  server.state.sessions.endAll(userId)
  deletion.password.value = password
  expect([await inNoTime(deletion.run), deletion.sending.words]).toEqual([false, expect.any(String)])
  expect(server.state.accounts.byId(userId)?.userId).toBe(userId)
})

it.each([null, 'answer', 'credentials'])(
  'leaves nothing of a deleted account on the device (%s lost)',
  async (lost) => {
    const drafts = find(accountFiles).folder('drafts')
    await drafts.write({ one: 'text' })
    storage.writeRecord({ key: 'typed.comment', fromJson: String }, 'half a sentence')
    if (lost === 'answer') server.next('/api/v1/auth/account', { drop: 'answer' })
    if (lost === 'credentials') vi.spyOn(storage, 'flushSecrets').mockRejectedValueOnce(new NoRoom('no room'))
    expect(await deleteAccount(password)).toEqual([true, null])
    expect(server.state.accounts.byId(userId)).toBeFalsy()
    expect([find(localStorageService).hasStoredSession, (await drafts.list()).size]).toEqual([false, 0])
    expect(storage.readRecord({ key: 'typed.comment', fromJson: (json) => json }, userId)).toBeFalsy()
  },
)

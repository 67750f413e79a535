/*
 * Runs the privacy page's controller against a local server to check how the personalisation
 * choice behaves: for guests and accounts, on a refused save, and when a newer notice must be
 * seen. Requests go through the server's own fetch, so a test can script an answer or alter the
 * stored state and then watch the controller's signals.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { testReader } from '../../../api/test-account'
import { openTestPage, signInTestReader, startTestDevice } from '../../../common/test-device'
import type { LocalStorageService } from '../../../core/storage/local-storage-service'
import { navigator } from '../../../navigation/navigator'
import type { PrivacySettingsController } from './privacy-settings-controller'
import * as privacyPage from './privacy-settings-page'

const path = '/api/v1/reader/privacy-settings'
vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService

// Server and device are new for each test, so accounts, privacy state and the request log don't
// carry over.
beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/profile/settings/privacy': async () => privacyPage })
})

async function openChoice() {
  const { personalization } = await openTestPage<PrivacySettingsController>('/profile/settings/privacy')
  // The settings must have arrived before a test goes on, as choose silently does nothing without
  // them.
  await vi.waitFor(() => expect(personalization.value!.setting.value.value).not.toBeNull(), { interval: 1 })
  return personalization.value!
}

it('offers guests nothing that takes an account, and each account its own', async () => {
  const controller = await openTestPage<PrivacySettingsController>('/profile/settings/privacy')
  // The empty log shows that opening the page as a guest sent no request at all.
  expect([controller.personalization.value, server.log]).toEqual([null, []])
  await signInTestReader(storage)
  await vi.waitFor(() => expect(controller.personalization.value?.setting.value.value).toBeTruthy(), { interval: 1 })
  storage.clearAuthToken()
  // Checked without waiting: both choices have to be gone as soon as the token is.
  expect([controller.personalization.value, controller.messages.value]).toEqual([null, null])
})

it('shows a choice at once, and the one before when it is refused', async () => {
  await signInTestReader(storage)
  const choice = await openChoice()
  // Accepting the notice switches personalisation on, which gives the test a value to fall back
  // to.
  await choice.acknowledgeNotice()
  const isOn = () => choice.setting.value.value?.personalizationEnabled
  expect(isOn()).toBe(true)
  // Scripts a refusal for the coming save.
  server.next(path, { status: 400 })
  const saved = choice.choose(false)
  // The save hasn't been awaited yet, so this sees the expected value and not the server's.
  expect(isOn()).toBe(false)
  await saved
  expect([isOn(), choice.setting.sending.error.value]).toEqual([true, expect.anything()])
  // Nothing is scripted this time, so the save succeeds and must also clear the earlier error.
  await choice.choose(false)
  expect([isOn(), choice.setting.sending.error.value]).toEqual([false, null])
})

it('shows a notice that has come out since, and stays off when the reader declines it', async () => {
  await signInTestReader(storage)
  const choice = await openChoice()
  await choice.acknowledgeNotice()
  await choice.choose(false)
  const account = server.state.accounts.byId(testReader.userId)!
  // The account now counts as having accepted only another notice, while the controller still
  // holds settings without a blocking reason. So choose does send, and the server's refusal opens
  // the sheet.
  server.state.privacy.set(account, { isWanted: false, acknowledgedNotice: 'an older one' })
  // Not awaited here, because choose ends only after the sheet has been dealt with.
  const chosen = choice.choose(true)
  await vi.waitFor(() => expect(navigator.top.peek()?.kind).toBe('sheet'), { interval: 1 })
  // Leaving the sheet without confirming is how the reader declines.
  navigator.pop()
  await chosen
  expect([choice.setting.value.value?.personalizationEnabled, choice.setting.sending.error.value]).toEqual([
    false,
    null,
  ])
})

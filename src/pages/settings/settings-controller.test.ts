import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { testReader } from '../../api/test-account'
import { blankPage, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { appThemeModeService } from '../../common/theme/app-theme-mode-service'
import { find } from '../../core/registry'
import { SecureCredentialStorageException } from '../../core/storage/credential-entry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { ApiClient } from '../../net/api-client'
import { responseCache } from '../../net/response-cache'
import { i18nService } from '../../text/i18n-service'
import { VarnelTheme } from '../../ui/theme/theme'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { SettingsController } from './settings-controller'
import * as settingsPage from './settings-page'

const preferencesPath = '/api/v1/reader/preferences'
const profilePath = '/api/v1/auth/profile'
const logoutPath = '/api/v1/auth/logout'
const toast = vi.spyOn(VarnelToast, 'show').mockImplementation(() => {})
vi.spyOn(VarnelTheme, 'use').mockImplementation(() => {})
vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  toast.mockClear()
  server = createLocalServer()
  const pages = { '/profile/settings': async () => settingsPage, '/profile/settings/language': blankPage }
  storage = await startTestDevice(server.fetch, pages)
  await signInTestReader(storage)
})

async function openSettings(): Promise<SettingsController> {
  const controller = await openTestPage<SettingsController>('/profile/settings')
  await vi.waitFor(() => expect(controller.isLoading.value).toBe(false), { interval: 1 })
  return controller
}

const change = (locales: { content_locale: string; interface_locale: string }) => {
  const reader = server.state.accounts.byId(testReader.userId)!
  server.state.profiles.set(reader, { ...server.state.profiles.of(reader), ...locales })
}
const look = () => find(appThemeModeService).mode.value
const requests = (path: string, method: string) =>
  server.log.filter((request) => request.path === path && request.method === method)

describe('the account at a glance', () => {
  it('names it and its languages', async () => {
    change({ content_locale: 'ja-JP', interface_locale: 'en' })
    const { displayName, accountSummary, languageSummary } = await openSettings()
    expect([displayName.value, accountSummary.value, languageSummary.value]).toEqual([
      '林晚',
      'reader',
      '日本語 / English',
    ])
    expect(find(i18nService).localeTag.value).toBe('en')
  })

  it('names a language once, and leaves out what cannot be had', async () => {
    change({ content_locale: 'en-GB', interface_locale: 'en' })
    server.next('/api/v1/auth/me', { status: 500 })
    const { displayName, accountSummary, languageSummary } = await openSettings()
    expect([displayName.value, accountSummary.value, languageSummary.value]).toEqual(['林晚', '', 'English'])
  })

  it('does not wait for a slow server', async () => {
    vi.useFakeTimers({ shouldAdvanceTime: true })
    server.next('/api', { delayMs: 60_000, times: 'always' })
    const controller = await openTestPage<SettingsController>('/profile/settings')
    expect(controller.isLoading.value).toBe(true)
    await vi.advanceTimersByTimeAsync(1000)
    expect([controller.isLoading.value, look()]).toEqual([false, 'system'])
    void controller.theme.select('dark')
    expect(look()).toBe('dark')
    vi.useRealTimers()
  })

  it('names the languages that are saved after the reader has come back', async () => {
    const controller = await openSettings()
    await find(userProfileApi).updateLocales({ contentLocale: 'ja', interfaceLocale: 'en' })
    await find(i18nService).useLocale('en')
    await vi.waitFor(() => expect(controller.languageSummary.value).toBe('日本語 / English'), { interval: 1 })
  })

  it('does not bring back a language that the reader has just changed', async () => {
    const controller = await openSettings()
    find(responseCache).clear()
    server.next(profilePath, { delayMs: 20 })
    const firstVisit = controller.openProfilePage('/profile/settings/language')
    navigator.back()
    await vi.waitFor(() => expect(requests(profilePath, 'GET').length).toBe(2), { interval: 1 })
    void controller.openProfilePage('/profile/settings/language')
    await find(i18nService).useLocale('en')
    await firstVisit
    expect(find(i18nService).localeTag.value).toBe('en')
  })
})

describe('the theme', () => {
  it('is that of the account, and changes before the server has answered', async () => {
    server.state.themeModes.set(server.state.accounts.byId(testReader.userId)!, 'dark')
    const { theme } = await openSettings()
    expect(look()).toBe('dark')
    const saved = theme.select('light')
    expect([look(), theme.isBusy.value]).toEqual(['light', true])
    await theme.select('system')
    await saved
    await theme.select('light')
    expect([look(), requests(preferencesPath, 'PUT').length]).toEqual(['light', 1])
  })

  it('goes back to what it was when the server refuses it', async () => {
    find(appThemeModeService).apply('dark')
    server.next(preferencesPath, { status: 500, times: 'always' })
    const { theme } = await openSettings()
    await theme.select('light')
    expect([look(), theme.mode.value, theme.isBusy.value]).toEqual(['dark', 'dark', false])
  })

  // The second is what a request ends with when the server can't even be asked who it is.
  it.each([{ drop: 'request' }, { status: 503 }] as const)(
    'stays on the device without a network, and is sent later: %o',
    async (trouble) => {
      const { theme } = await openSettings()
      server.next(preferencesPath, trouble)
      await theme.select('dark')
      expect([look(), theme.isBusy.value]).toEqual(['dark', false])
      navigator.back()
      const again = await openSettings()
      await vi.waitFor(() => expect(again.theme.isBusy.value).toBe(false))
      expect(server.state.themeModes.of(server.state.accounts.byId(testReader.userId)!)).toBe('dark')
    },
  )
})

describe('signing out', () => {
  async function signOut(controller: SettingsController) {
    const done = controller.confirmLogout()
    navigator.pop(true)
    await done
  }

  it.each([
    ['agrees', undefined],
    ['says that the session has ended already', 401],
    ['fails', 500],
  ] as const)('ends the session on this device when the server %s', async (_, status) => {
    const expired = vi.fn()
    ApiClient.sessionExpiredHandler = expired
    const controller = await openSettings()
    const { refreshToken } = storage
    if (status) server.next(logoutPath, { status })
    await signOut(controller)
    const told = () => requests(logoutPath, 'POST').map(({ body }) => body)
    await vi.waitFor(() => expect(told()).toEqual([{ refresh_token: refreshToken }]))
    expect([storage.hasStoredSession, storage.getString('auth.telegram_explicit_logout')]).toEqual([false, '1'])
    expect([navigator.pages.map(({ name }) => name), expired.mock.calls]).toEqual([['/'], []])
    ApiClient.sessionExpiredHandler = null
  })

  it('does not wait for a server that says nothing', async () => {
    const controller = await openSettings()
    server.next(logoutPath, { delayMs: 60_000 })
    await signOut(controller)
    expect([storage.hasStoredSession, navigator.currentRoute]).toEqual([false, '/'])
    await vi.waitFor(() => expect(requests(logoutPath, 'POST')).toHaveLength(1))
  })

  it('says so when the device cannot forget the session', async () => {
    const controller = await openSettings()
    vi.spyOn(storage, 'flushSecrets').mockRejectedValueOnce(new SecureCredentialStorageException())
    await signOut(controller)
    expect([toast.mock.calls.length, controller.isLoggingOut.value]).toEqual([1, false])
    expect(navigator.currentRoute).toBe('/profile/settings')
  })
})

import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { applicationTab } from '../../common/application-tab'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import type { ProfileController } from './profile-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
const profilePath = '/api/v1/auth/profile'
let server: LocalServer
let tab: ProfileController

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { '/profile': () => import('./profile-page') }))
  tab = await openTestPage<ProfileController>('/profile')
  await tab.refresh()
})

const shown = () => [
  tab.profile.value?.displayName,
  tab.stats.value?.followingCount,
  tab.week.value?.streakDays,
  tab.latestTitle.value,
  tab.revisit.value?.selectedText,
]

it('keeps what it shows when nothing can be had', async () => {
  const before = shown()
  expect(before).not.toContain(undefined)
  server.next('/api', { status: 500, times: 'always' })
  await tab.refresh()
  expect([shown(), tab.hasFailed.value]).toEqual([before, false])
})

it('does not turn back a language that the reader chose while an older answer was on its way', async () => {
  server.next(profilePath, { delayMs: 20 })
  const refreshed = tab.refresh()
  await find(i18nService).useLocale('zh-Hant')
  await refreshed
  server.next(profilePath, { status: 500 })
  await tab.refresh()
  expect(find(i18nService).localeTag.value).toBe('zh-Hant')
})

it('is loaded anew when the reader comes back to it after a while', async () => {
  const asked = () => server.log.filter(({ path }) => path === profilePath).length
  const before = asked()
  const comeBack = () => {
    applicationTab.value = 'home'
    applicationTab.value = 'profile'
  }
  comeBack()
  expect(asked()).toBe(before)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  comeBack()
  vi.useRealTimers()
  await vi.waitFor(() => expect(asked()).toBe(before + 1))
})

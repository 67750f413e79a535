import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { behaviorTracker } from '../../core/behavior'
import { find, provide } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { httpUtil } from '../../net/http-util'
import { memoryResponseCache, testHttp } from '../../net/test-http'
import { AssetFailure } from '../../platform/text-asset'
import { i18nService, type VarnelI18nService } from '../../text/i18n-service'
import type { LanguageSettingsController } from './language-settings-controller'
import * as languagePage from './language-settings-page'

const profilePath = '/api/v1/auth/profile'
const track = vi.fn()
vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService
let i18n: VarnelI18nService

beforeEach(async () => {
  track.mockClear()
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, {
    '/profile/settings/language': async () => languagePage,
  })
  provide(behaviorTracker, { track, collectionEnabled: true, setCollectionEnabled: () => {} })
  i18n = find(i18nService)
})

async function openLanguages(): Promise<LanguageSettingsController> {
  const controller = await openTestPage<LanguageSettingsController>('/profile/settings/language')
  await vi.waitFor(() => expect(controller.isLoading.value).toBe(false), { interval: 1 })
  return controller
}

const changes = () => server.log.filter(({ method }) => method === 'PATCH').map(({ body }) => body)
const chosen = ({ codeOf }: LanguageSettingsController) => [codeOf('content'), codeOf('ui')]

describe('a guest', () => {
  it('keeps both languages on the device', async () => {
    const controller = await openLanguages()
    expect(chosen(controller)).toEqual(['en', 'en'])
    await controller.select('content', 'ja')
    await controller.select('ui', 'zh-Hans')
    expect(chosen(controller)).toEqual(['ja', 'zh-Hans'])
    navigator.back()
    expect(chosen(await openLanguages())).toEqual(['ja', 'zh-Hans'])
    expect([i18n.contentLocaleRevision.value, changes()]).toEqual([1, []])
  })

  it('is told when the texts of the other language cannot be had', async () => {
    const controller = await openLanguages()
    vi.spyOn(i18n, 'useLocale').mockRejectedValueOnce(new AssetFailure('offline'))
    await controller.select('ui', 'zh-Hans')
    expect([chosen(controller), controller.error.value]).toEqual([['en', 'en'], expect.anything()])
  })

  it('sees the languages without a network as well', async () => {
    provide(httpUtil, testHttp(server.fetch, { responseCache: memoryResponseCache() }))
    await openLanguages()
    navigator.back()
    server.next('/', { drop: 'request', times: 'always' })
    const controller = await openLanguages()
    expect([controller.hasLoaded, controller.currentOption('content')?.code]).toEqual([true, 'en'])
  })

  it('can try again when the languages did not arrive', async () => {
    server.next('/api/v1/i18n/languages', { status: 500 })
    const controller = await openLanguages()
    expect(controller.hasLoaded).toBe(false)
    await controller.loadPage()
    expect(controller.hasLoaded).toBe(true)
    expect(controller.optionsOf('ui').map(({ code }) => code)).toEqual(expect.arrayContaining(['zh-Hans', 'en', 'de']))
  })
})

describe('a signed-in reader', () => {
  beforeEach(() => signInTestReader(storage))

  it('sees which language the app speaks when it has no texts in that of the account', async () => {
    server.state.accounts.change(testReader.userId, { defaultLocale: 'ar' })
    expect((await openLanguages()).codeOf('ui')).toBe('en')
  })

  it('finds the app in the language of the account, and changes it there', async () => {
    const controller = await openLanguages()
    await vi.waitFor(() => expect(i18n.localeTag.value).toBe('zh-Hans'), { interval: 1 })
    const saved = controller.select('ui', 'en')
    expect([controller.codeOf('ui'), controller.isSaving.value]).toEqual(['en', true])
    await saved
    expect([i18n.localeTag.value, changes()]).toEqual(['en', [{ interface_locale: 'en' }]])
  })

  it('tells everyone once in which language works are read from now on', async () => {
    const controller = await openLanguages()
    await controller.select('content', 'zh_CN')
    await controller.select('content', 'ja')
    const properties = { to_locale: 'ja', from_locale: 'zh-Hans', scope: 'global' }
    expect(track.mock.calls).toEqual([['reading_locale_switch', { properties }]])
    expect([i18n.contentLocaleRevision.value, changes()]).toEqual([1, [{ content_locale: 'ja' }]])
  })

  it('finds the old choice again when the new one could not be saved', async () => {
    const controller = await openLanguages()
    server.next(profilePath, { status: 403 })
    await controller.select('content', 'ja')
    expect([controller.codeOf('content'), controller.error.value]).toEqual(['zh-Hans', expect.anything()])
    expect([i18n.contentLocaleRevision.value, track.mock.calls]).toEqual([0, []])
    // A lost answer is none: the choice has arrived.
    server.next(profilePath, { drop: 'answer' })
    await inNoTime(() => controller.select('content', 'ja'))
    expect([controller.codeOf('content'), controller.error.value]).toEqual(['ja', null])
    expect(i18n.contentLocaleRevision.value).toBe(1)
  })
})

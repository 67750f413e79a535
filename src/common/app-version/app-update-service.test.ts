import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { signInTestReader, startTestDevice } from '../test-device'
import { AppUpdateService } from './app-update-service'

const newest = { version_code: 120, version_name: '1.2', url: 'https://store.example/varnel', mandatory: false }
const path = '/api/v1/client/app-update'
const device = { packageName: 'example', version: '1.1', buildNumber: '110' }
const takeOver = vi.fn()
const open = vi.fn<(address: URL) => object | null>(() => ({}))
let server: LocalServer
let storage: LocalStorageService
const onPhone = () => new AppUpdateService(undefined, async () => ({ ...device, platform: 'android' }))
const inBrowser = (isReady: boolean) =>
  new AppUpdateService(
    async () => (isReady ? { takeOver } : null),
    async () => ({ ...device, platform: 'web' }),
  )
const isOffered = async (service = onPhone()) => (await service.checkOnLaunch()) !== null

beforeEach(async () => {
  server = createLocalServer()
  server.state.newestVersion = newest
  storage = await startTestDevice(server.fetch)
  vi.stubGlobal('window', { open })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.clearAllMocks()
})

describe('a newer version', () => {
  it('is offered once a day, a still newer one at once, and one that must be at every start', async () => {
    vi.useFakeTimers({ toFake: ['Date'] })
    expect([await isOffered(), await isOffered()]).toEqual([true, false])
    vi.setSystemTime(Date.now() + 23 * 3600_000)
    expect(await isOffered()).toBe(false)
    vi.setSystemTime(Date.now() + 3600_000)
    expect(await isOffered()).toBe(true)
    server.state.newestVersion = { ...newest, version_code: 121 }
    expect(await isOffered()).toBe(true)
    server.state.newestVersion = { ...newest, mandatory: true }
    expect([await isOffered(), await isOffered()]).toEqual([true, true])
  })

  it('is none without an address, when it is this one, and when the server is silent', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    server.state.newestVersion = { ...newest, url: '' }
    expect(await isOffered()).toBe(false)
    server.state.newestVersion = { ...newest, version_code: 110 }
    expect(await isOffered()).toBe(false)
    server.next(path, { drop: 'request', times: 'always' })
    expect(await isOffered()).toBe(false)
  })

  it('is offered in a browser once it lies ready there, and takes over', async () => {
    expect(await isOffered(inBrowser(false))).toBe(false)
    const service = inBrowser(true)
    const info = await service.check()
    expect([info.updateAvailable, await service.open(info)]).toEqual([true, true])
    expect([takeOver.mock.calls.length, open.mock.calls.length]).toEqual([1, 0])
  })

  it('leads to its store, for readers with an account to the address that only they are told', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    server.state.newestVersion = { ...newest, requires_download_link: true, download_url: 'https://store.example/mine' }
    const service = onPhone()
    const info = await service.check()
    await service.open(info)
    await signInTestReader(storage)
    await service.open(info)
    server.next(`${path}/download-link`, { status: 500, times: 'always' })
    await service.open(info)
    expect(open.mock.calls.map(([address]) => address.pathname)).toEqual(['/varnel', '/mine', '/varnel'])
    expect(await service.open({ ...info, url: 'http://store.example' })).toBe(false)
    open.mockReturnValue(null)
    expect(await service.open(info)).toBe(false)
  })
})

it('names the build of the server where it is known', async () => {
  expect(await onPhone().backendRevision()).toBe(server.state.revision)
  server.state.revision = 'unknown'
  expect(await onPhone().backendRevision()).toBeNull()
})

import { beforeEach, expect, it } from 'vitest'
import { Table } from '../../platform/database'
import { LocalStorageService } from './local-storage-service'
import { platformDevice } from './storage-device'

let namespace = ''
const openTab = () => LocalStorageService.open(platformDevice(), namespace)
const token = (userId: string, name = 'first') => ({
  userId,
  accessToken: `access-${name}`,
  expiresAt: '2099-01-01T00:00:00.000Z',
  refreshToken: `refresh-${name}`,
  refreshExpiresAt: '2099-02-01T00:00:00.000Z',
})

beforeEach(() => {
  namespace = `beta.${crypto.randomUUID()}`
})

it('seals the session with a key that nobody can read out', async () => {
  const storage = await openTab()
  storage.saveAuthToken(token('42'))
  await storage.flushSecrets()
  const name = `varnel.credentials.${namespace}.v1`
  const stored = (await new Table('varnel_credentials').get(name)) as { key: CryptoKey; sealed: ArrayBuffer }
  expect(new TextDecoder().decode(stored.sealed)).not.toContain('access-first')
  await expect(crypto.subtle.exportKey('raw', stored.key)).rejects.toThrow()
  expect(JSON.stringify(await new Table('varnel_library_app').entries())).not.toContain('access-first')
  expect((await openTab()).accessToken).toBe('access-first')
})

it('stops on a damaged entry', async () => {
  const name = `varnel.credentials.${namespace}.v1`
  await new Table('varnel_credentials').write([[name, { sealed: 'nonsense' }]])
  await expect(openTab()).rejects.toThrow('Secure credential storage unavailable')
})

it('opens tabs while others write, without signing anybody out', async () => {
  const storage = await openTab()
  storage.saveAuthToken(token('42', '0'))
  const opened: Promise<LocalStorageService>[] = []
  for (let turn = 1; turn <= 10; turn++) {
    storage.saveAuthToken(token('42', String(turn)))
    opened.push(openTab())
    await new Promise((next) => setTimeout(next, turn % 3))
  }
  const tabs = await Promise.all(opened)
  await storage.flushSecrets()
  await expect.poll(() => new Set(tabs.map((tab) => tab.accessToken))).toEqual(new Set(['access-10']))
  storage.clearAuthToken()
  await expect.poll(() => tabs.some((tab) => tab.hasStoredSession)).toBe(false)
})

it('refreshes in one tab at a time, with the tokens that the last one has stored', async () => {
  const first = await openTab()
  first.saveAuthToken(token('42', '0'))
  await first.flushSecrets()
  const used: (string | null)[] = []
  const refresh = (tab: LocalStorageService) =>
    tab.withCredentialsLock(async () => {
      used.push(tab.refreshToken)
      tab.saveAuthToken(token('42', String(used.length)))
      await tab.flushSecrets()
    })
  const tabs = [first, await openTab(), await openTab()]
  await Promise.all(tabs.map(refresh))
  expect(used).toEqual(['refresh-0', 'refresh-1', 'refresh-2'])
})

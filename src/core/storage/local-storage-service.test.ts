import { beforeEach, describe, expect, it, vi } from 'vitest'
import { Failure } from '../../platform/failure'
import { registerAccountReset } from '../account-scope'
import type { AccountRecord } from './account-record'
import { SecureCredentialStorageException } from './credential-entry'
import { dismissedCollections, dismissedWorks } from './home-dismissals'
import { LocalStorageService } from './local-storage-service'
import { memoryDevice } from './memory-device'
import type { StorageDevice } from './storage-device'

const entry = 'varnel.credentials.beta.test.v1'
let device: StorageDevice
let storage: LocalStorageService

const openTab = () => LocalStorageService.open(device, 'beta.test')
const token = (userId: string, name = 'first') => ({
  userId,
  accessToken: `access-${name}`,
  expiresAt: '2099-01-01T00:00:00.000Z',
  refreshToken: `refresh-${name}`,
  refreshExpiresAt: '2099-02-01T00:00:00.000Z',
})

beforeEach(async () => {
  device = memoryDevice()
  storage = await openTab()
})

describe('the session', () => {
  it('is found again at the next start, apart from builds for other servers', async () => {
    storage.saveAuthToken(token('42'))
    await storage.flushSecrets()
    const next = await openTab()
    expect([next.userId, next.accessToken, next.hasUsableAuthToken]).toEqual(['42', 'access-first', true])
    expect((await LocalStorageService.open(device, 'beta.other')).hasStoredSession).toBe(false)
  })

  it('changes its identity with the account and with sign-out, not with new tokens', () => {
    const identities = [storage.sessionIdentity]
    for (const change of [
      () => storage.saveAuthToken(token('42')),
      () => storage.saveAuthToken(token('42', 'second')),
      () => storage.clearAccessToken(),
      () => storage.saveAuthToken(token('7')),
      () => storage.clearAuthToken(),
      () => storage.saveAuthToken(token('')),
    ]) {
      change()
      identities.push(storage.sessionIdentity)
    }
    expect(identities).toEqual(['anonymous:0', '42:1', '42:1', '42:1', '7:2', 'anonymous:3', 'anonymous:4'])
    expect(storage.authRevision.value).toBe(6)
  })

  it('hands what a guest dismissed to the account that signs in, once', () => {
    dismissedWorks.add(storage, ' w1 ')
    dismissedWorks.add(storage, 'w2')
    dismissedCollections.add(storage, 'c1')
    storage.writeRecord(oldIds, ['w0', 'w1'], '42')
    storage.saveAuthToken(token('42'))
    expect([...dismissedWorks.ids(storage)]).toEqual(['w2', 'w1', 'w0'])
    expect(dismissedWorks.unsyncedIds(storage, '42')).toEqual(['w2', 'w1'])
    expect(dismissedCollections.unsyncedIds(storage, '42')).toEqual(['c1'])
    storage.clearAuthToken()
    expect(dismissedWorks.ids(storage).size).toBe(0)
  })

  it('ends without taking along what the account keeps, except the open reader', () => {
    storage.saveAuthToken(token('42'))
    storage.writeRecord(oldIds, ['w0'])
    storage.saveReaderResume({ id: 'w9', personal: false })
    storage.clearAuthToken()
    storage.saveAuthToken(token('42'))
    expect(storage.readRecord(oldIds)).toEqual(['w0'])
    expect(storage.takeReaderResume()).toBeNull()
  })

  it('erases one account and leaves the others and their session', () => {
    storage.writeRecord(oldIds, ['w0'], '7')
    storage.saveAuthToken(token('9'))
    storage.writeRecord(oldIds, ['w0'])
    storage.eraseDeletedAccount('7')
    expect([storage.readRecord(oldIds, '7'), storage.readRecord(oldIds), storage.userId]).toEqual([[], ['w0'], '9'])
    storage.eraseDeletedAccount('9')
    expect([storage.readRecord(oldIds, '9'), storage.hasStoredSession]).toEqual([[], false])
  })
})

describe('values of an account', () => {
  it('give the reader to open again once, and to signed-in readers only', () => {
    storage.saveReaderResume({ id: 'w9', personal: true })
    expect(storage.takeReaderResume()).toBeNull()
    storage.saveAuthToken(token('42'))
    storage.saveReaderResume({ id: 'w9', personal: true })
    expect([storage.takeReaderResume(), storage.takeReaderResume()]).toEqual([{ id: 'w9', personal: true }, null])
  })

  it.each([
    ['["a","",5,"a","b"]', ['a', 'b']],
    ['{"a":1}', []],
    ['[broken', []],
  ])('read %s as %j', (text, ids) => {
    storage.setString(storage.accountKey(oldIds.key), text)
    expect([...dismissedWorks.ids(storage)]).toEqual(ids)
  })

  it('keep the newest 500 dismissals and no empty list', () => {
    for (let id = 0; id < 502; id++) dismissedWorks.add(storage, String(id))
    expect([...dismissedWorks.ids(storage)]).toHaveLength(500)
    expect(dismissedWorks.ids(storage).has('1')).toBe(false)
    storage.writeRecord(oldIds, ['w0'])
    dismissedWorks.remove(storage, 'w0')
    expect(storage.getString(storage.accountKey(oldIds.key))).toBeNull()
  })
})

describe('settings', () => {
  it.each([
    ['1.7', 1],
    ['abc', null],
    [null, null],
  ])('read a brightness of %j as %j', (text, brightness) => {
    if (text !== null) storage.setString('reader.brightness', text)
    expect(storage.readerBrightness).toBe(brightness)
  })

  it('keep the last update prompt, and ignore a damaged one', () => {
    const prompt = { versionCode: 12, at: new Date('2026-01-02T03:04:05Z') }
    storage.saveLastUpdatePrompt(prompt)
    expect(storage.lastUpdatePrompt).toEqual(prompt)
    storage.setString('app_update.last_prompt', '{"version_code":"12","at":"2026-01-02T03:04:05Z"}')
    expect(storage.lastUpdatePrompt).toBeNull()
  })
})

describe('the credentials on the device', () => {
  it.each(['[]', '7', '{"beta.other.auth.user_id":"42"}', '{"beta.test.auth.user_id":42}', 'broken'])(
    'stop the start when they read %s',
    async (text) => {
      device = memoryDevice()
      await device.vault.write(entry, text)
      await expect(openTab()).rejects.toThrow(SecureCredentialStorageException)
    },
  )

  it('are written once a change', async () => {
    const write = vi.spyOn(device.vault, 'write')
    storage.saveAuthToken(token('42'))
    await storage.flushSecrets()
    expect(write).toHaveBeenCalledOnce()
  })

  it('serve on from memory when a write fails, and are saved with the next', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const write = vi.spyOn(device.vault, 'write').mockResolvedValueOnce()
    storage.saveAuthToken(token('42'))
    await expect(storage.flushSecrets()).rejects.toThrow('Secure credential storage unavailable')
    expect(storage.userId).toBe('42')
    storage.clearAccessToken()
    await storage.flushSecrets()
    expect(write).toHaveBeenCalledTimes(2)
    expect((await openTab()).refreshToken).toBe('refresh-first')
  })

  it('are saved when the page comes back that could not save them while it was left', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    storage.saveAuthToken(token('42'))
    await storage.flushSecrets()
    let comeBack = () => {}
    vi.spyOn(device.vault, 'watch').mockImplementation((_entry, changed) => {
      comeBack = changed
    })
    const tab = await openTab()
    vi.spyOn(device.vault, 'write').mockRejectedValueOnce(new Failure('The page was left'))
    tab.saveAuthToken(token('42', 'second'))
    await expect(tab.flushSecrets()).rejects.toThrow()
    comeBack()
    await vi.waitFor(async () => expect((await openTab()).refreshToken).toBe('refresh-second'))
  })

  it('take plain copies of a first start over and leave none', async () => {
    device = memoryDevice()
    const plain = await device.openStore('varnel_library_app')
    plain.setString('beta.test.auth.user_id', '42')
    expect((await openTab()).userId).toBe('42')
    plain.setString('beta.test.auth.user_id', '7')
    expect([(await openTab()).userId, plain.keys()]).toEqual(['42', []])
  })
})

describe('two tabs', () => {
  let other: LocalStorageService
  const settle = () =>
    Promise.all([storage.flushSecrets(), other.flushSecrets()]).then(() => other.withCredentialsLock(async () => {}))

  beforeEach(async () => {
    storage.saveAuthToken(token('42'))
    await storage.flushSecrets()
    other = await openTab()
  })

  it('refresh a token once', async () => {
    const sent: (string | null)[] = []
    const refresh = (tab: LocalStorageService) =>
      tab.withCredentialsLock(async () => {
        if (tab.refreshToken !== 'refresh-first') return
        sent.push(tab.refreshToken)
        await null
        tab.saveAuthToken(token('42', 'second'))
        await tab.flushSecrets()
      })
    await Promise.all([refresh(storage), refresh(other)])
    expect([sent, other.accessToken, other.sessionIdentity]).toEqual([['refresh-first'], 'access-second', '42:0'])
  })

  it('drop a token that has run out without losing the new ones of the other', async () => {
    storage.saveAuthToken(token('42', 'second'))
    other.clearAccessToken()
    await settle()
    expect([storage.accessToken, other.accessToken]).toEqual(['access-second', 'access-second'])
  })

  it('end the session together, whatever the other is writing', async () => {
    storage.clearAuthToken()
    other.saveAuthToken(token('42', 'second'))
    await settle()
    expect([storage.hasStoredSession, other.hasStoredSession]).toEqual([false, false])
  })

  it('forget an account together', async () => {
    const reset = vi.fn()
    registerAccountReset({ order: 1, name: 'test', reset })
    const { value: revision } = other.authRevision
    storage.saveAuthToken(token('7'))
    await settle()
    expect(other.sessionIdentity).toBe('7:1')
    expect(other.authRevision.value).toBeGreaterThan(revision)
    expect(reset.mock.calls).toEqual([[{ expiredUserId: '42', signedInUserId: '7' }]])
  })
})

const oldIds: AccountRecord<readonly string[]> = {
  key: 'home.dismissed_works',
  fromJson: (json) => (Array.isArray(json) ? json : []),
}

import { expect, it, vi } from 'vitest'
import { LockFailure, tabLock } from './locks'

it('waits for another tab, but not for ever', async () => {
  const name = `test-${crypto.randomUUID()}`
  const waitBriefly = () => tabLock(name, 20)(async () => 'never')
  await tabLock(name)(() => expect(waitBriefly()).rejects.toThrow(LockFailure))
  expect(await tabLock(name)(async () => 'next')).toBe('next')
})

it('hands back what was done though the browser took the lock away, as WebKit does from a page that was left', async () => {
  const name = `test-${crypto.randomUUID()}`
  const work = async () => {
    await navigator.locks.request(name, { steal: true }, () => {})
    return 'done'
  }
  expect(await tabLock(name)(work)).toBe('done')
})

it('fails where the browser has none, as on a page without a safe connection', async () => {
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue(undefined as unknown as LockManager)
  await expect(tabLock('test')(async () => 'never')).rejects.toThrow(LockFailure)
  vi.restoreAllMocks()
})

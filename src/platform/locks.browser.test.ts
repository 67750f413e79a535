import { expect, it, vi } from 'vitest'
import { LockFailure, tabLock } from './locks'

it('waits for another tab, but not for ever', async () => {
  const name = `test-${crypto.randomUUID()}`
  const waitBriefly = () => tabLock(name, 20)(async () => 'never')
  await tabLock(name)(() => expect(waitBriefly()).rejects.toThrow(LockFailure))
  expect(await tabLock(name)(async () => 'next')).toBe('next')
})

it('fails where the browser has none, as on a page without a safe connection', async () => {
  vi.spyOn(navigator, 'locks', 'get').mockReturnValue(undefined as unknown as LockManager)
  await expect(tabLock('test')(async () => 'never')).rejects.toThrow(LockFailure)
  vi.restoreAllMocks()
})

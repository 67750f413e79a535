import { expect, it } from 'vitest'
import { LockFailure, tabLock } from './locks'

it('waits for another tab, but not for ever', async () => {
  const name = `test-${crypto.randomUUID()}`
  const waitBriefly = () => tabLock(name, 20)(async () => 'never')
  await tabLock(name)(() => expect(waitBriefly()).rejects.toThrow(LockFailure))
  expect(await tabLock(name)(async () => 'next')).toBe('next')
})

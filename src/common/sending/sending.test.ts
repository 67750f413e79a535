import { expect, it, vi } from 'vitest'
import { BackendApiError } from '../../net/backend-api-error'
import { Sending } from './sending'

vi.spyOn(console, 'warn').mockImplementation(() => {})
it('looks before it sends again', async () => {
  const there: string[] = []
  let isOnline = true
  const lost = () => new BackendApiError({ code: 'x', message: 'lost', httpStatus: 0 })
  const sending = new Sending('Test', {
    send: async (text: string) => {
      there.push(text)
      if (!isOnline) throw lost()
      return text
    },
    find: async (text) => {
      if (!isOnline) throw lost()
      return there.includes(text) ? text : null
    },
    failed: () => 'failed',
  })
  isOnline = false
  expect((await sending.run('a'))?.end).toBe('unknown')
  expect((await sending.run('a'))?.end).toBe('unknown')
  isOnline = true
  expect(await sending.run('a, changed')).toBeNull()
  expect(there).toEqual(['a'])
  expect((await sending.run('b'))?.end).toBe('done')
  expect(there).toEqual(['a', 'b'])
})

import { expect, it, vi } from 'vitest'
import { inNoTime, startTestDevice } from '../../common/test-device'
import { Failure } from '../../platform/failure'
import { AccountSetting } from './account-setting'

vi.spyOn(console, 'warn').mockImplementation(() => {})

it.each([
  [true, null],
  [false, expect.anything()],
])('asks how things stand when the answer to a change got lost: %j', async (isOn, error) => {
  await startTestDevice(async () => new Response())
  const save = async () => {
    throw new Failure('lost')
  }
  const setting = new AccountSetting('Test', { save, read: async () => isOn, failed: () => 'Not saved' })
  setting.show(false)
  await inNoTime(() => setting.change(true, true))
  expect([setting.value.peek(), setting.sending.error.peek()]).toEqual([isOn, error])
})

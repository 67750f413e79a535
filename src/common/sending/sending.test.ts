import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { BackendApiError } from '../../net/backend-api-error'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { OwnChoices } from './own-choices'
import { Sending } from './sending'
import { typedText } from './typed-text'

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await signInTestReader(await startTestDevice(createLocalServer().fetch))
})

const failure = (httpStatus: number) => new BackendApiError({ code: 'x', message: '', httpStatus })

/** A server that remembers texts. `answers` are the next ones: 0 is lost after the text has arrived. */
function textServer() {
  const arrived: string[] = []
  const answers: number[] = []
  const keys = new Set<string>()
  const add = async (text: string) => {
    const status = answers.shift() ?? 200
    if (status < 400) arrived.push(text)
    if (status !== 200) throw failure(status)
    return text
  }
  const addOnce = async (text: string, key: string) => {
    if (keys.has(key)) return text
    keys.add(key)
    return add(text)
  }
  const find = async (text: string, before: number) => {
    if (answers[0] === 503) throw failure(answers.shift()!)
    return arrived.slice(before).includes(text) ? text : null
  }
  return { arrived, answers, add, addOnce, find }
}

it('sends a request again with its key, and another one with another', async () => {
  const { arrived, answers, addOnce } = textServer()
  const sending = new Sending('Test', { send: addOnce, failed: () => 'No' })
  answers.push(0)
  expect((await inNoTime(() => sending.run('a')))?.end).toBe('done')
  expect((await sending.run('a'))?.end).toBe('done')
  expect(arrived).toEqual(['a', 'a'])
})

it('says what the server has refused, and leaves open what nobody knows', async () => {
  const { answers, addOnce } = textServer()
  const sending = new Sending('Test', { send: addOnce, failed: () => 'No' })
  answers.push(409)
  expect([(await sending.run('a'))?.end, sending.words]).toEqual(['refused', 'No'])
  answers.push(500, 500, 500, 500)
  const send = vi.fn().mockRejectedValue(failure(500))
  const lost = new Sending('Test', { send, failed: () => 'No' })
  expect((await inNoTime(() => lost.run('a')))?.end).toBe('unknown')
  expect(lost.words).toMatch(/not sure/)
  // Turned away at the door: the try before may have arrived all the same.
  send.mockRejectedValue(failure(429))
  expect((await inNoTime(() => lost.run('a')))?.end).toBe('unknown')
  expect(new Set(send.mock.calls.map(([, key]) => key)).size).toBe(1)
})

it('looks first for what has no key, also after a restart, and tells the same words from another time apart', async () => {
  const { arrived, answers, add, find } = textServer()
  const make = () =>
    new Sending('Test', { send: add, find, before: () => arrived.length, failed: () => 'No', place: 'test.1' })
  await make().run('+1')
  answers.push(0, 503)
  expect((await make().run('+1'))?.end).toBe('unknown')
  // Changed since: the first text is there, and the reader decides about the new one.
  const sending = make()
  expect([await sending.run('+2'), sending.words]).toEqual([null, expect.stringContaining('has arrived')])
  expect(arrived).toEqual(['+1', '+1'])
  expect((await sending.run('+2'))?.end).toBe('done')
  answers.push(500)
  expect((await sending.run('+3'))?.end).toBe('unknown')
  expect((await sending.run('+3'))?.end).toBe('done')
  expect(arrived).toEqual(['+1', '+1', '+2', '+3'])
})

it('ends several taps as the last one says, and shows what the server has when answers get lost', async () => {
  const choices = new OwnChoices('Test', 'test')
  let stored = false
  const answers: number[] = []
  const choose = (isOn: boolean) =>
    choices.choose('1', isOn, {
      save: async () => {
        const status = answers.shift() ?? 200
        if (status < 400) stored = isOn
        if (status !== 200) throw failure(status)
      },
      read: async () => stored,
    })
  const taps = [choose(true), choose(false), choose(true)]
  expect(choices.isOn('1', false)).toBe(true)
  expect([await Promise.all(taps), stored]).toEqual([[true, true, true], true])
  answers.push(403)
  expect([await choose(false), choices.isOn('1', false), stored]).toEqual([false, true, true])
  answers.push(0, 500, 500, 500)
  expect([await inNoTime(() => choose(false)), choices.isOn('1', true), stored]).toEqual([true, false, false])
  // In a tunnel, behind which the first tries are turned away.
  answers.push(503, 503, 503, 503, 429, 429, 429, 408, 429)
  expect([await inNoTime(() => choose(true)), choices.isOn('1', false), stored]).toEqual([true, true, true])
  await choose(false)
  answers.push(500, 500, 500, 500)
  expect([await inNoTime(() => choose(true)), choices.isOn('1', true), stored]).toEqual([false, false, false])
})

it('sends nothing in the name of the next account while the server is away, and leaves them their own choice', async () => {
  const storage = find(localStorageService)
  const senders: unknown[] = []
  const save = async () => {
    senders.push(storage.userId)
    // After twice four tries the next one waits for a better moment.
    if (senders.length === 8) setTimeout(() => storage.clearAuthToken(), 10_000)
    if (storage.userId) throw failure(503)
  }
  const choices = new OwnChoices('Test', 'test')
  await inNoTime(() => choices.choose('1', true, { save, read: async () => false }))
  expect(senders).toEqual(Array(8).fill(testReader.userId))
  await signInTestReader(storage)
  expect(choices.isPending('1')).toBe(false)
})

it('keeps what is typed about one thing on the device until it is emptied, for who typed it', () => {
  const kept = () =>
    find(localStorageService).readRecord({ key: 'typed.paragraph.1', fromJson: (json: unknown) => json })
  const text = typedText('paragraph.1')
  text.value = 'Half a sen'
  expect([kept(), typedText('paragraph.1').value, typedText('paragraph.2').value]).toEqual([
    'Half a sen',
    'Half a sen',
    '',
  ])
  text.value = ''
  expect(kept()).toBeUndefined()
  text.value = 'Another sen'
  find(localStorageService).clearAuthToken()
  expect(typedText('paragraph.1').value).toBe('')
})

import { beforeEach, expect, it, vi } from 'vitest'
import { Failure } from '../platform/failure'
import { Latest, type Read } from './latest'
import { forgetAllServices, provide } from './registry'
import { LocalStorageService, localStorageService } from './storage/local-storage-service'
import { memoryDevice } from './storage/memory-device'
import { later } from './test-later'

class Refused extends Failure {}
class Away extends Failure {
  override get isServerAway() {
    return true
  }
}

const owner = { isClosed: false }
let loads: Latest
let taken: string[]
const take = (value: string) => void taken.push(value)

beforeEach(() => {
  forgetAllServices()
  owner.isClosed = false
  loads = new Latest(owner)
  taken = []
})

it('hands on the newest answer only, and says when all is done', async () => {
  const [first, second] = [later<string>(), later<string>()]
  const done = [loads.run(() => first.promise, take), loads.run(() => second.promise, take)]
  second.resolve('new')
  await done[1]
  expect(loads.busy.value).toBe(false)
  first.resolve('old')
  await done[0]
  expect(taken).toEqual(['new'])
})

it('hands nothing on to a page that was closed, and no failure either', async () => {
  const answer = later<string>()
  const done = loads.run(() => answer.promise, take)
  owner.isClosed = true
  answer.reject(new Refused('no'))
  await done
  expect([taken, loads.failure.value, loads.busy.value]).toEqual([[], null, false])
})

const read = (kept: { isFresh: boolean } | null): Read<string> => ({
  kept: () => kept && { value: 'kept', savedAt: new Date(), ...kept },
  ask: async () => 'asked',
})

it.each([
  [null, ['asked']],
  [{ isFresh: false }, ['kept', 'asked']],
  [{ isFresh: true }, ['kept']],
])('with %o kept shows %j', async (kept, expected) => {
  await loads.show(read(kept), take)
  expect(taken).toEqual(expected)
})

it('asks again for somebody who signed in meanwhile', async () => {
  const storage = provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
  const answers = [later<string>(), later<string>()]
  let asked = 0
  const done = loads.run(() => answers[asked++]!.promise, take)
  const tokens = { accessToken: 'a', expiresAt: '', refreshToken: 'r', refreshExpiresAt: '' }
  storage.saveAuthToken({ userId: 'user-1', ...tokens })
  answers[0]!.resolve('for the guest')
  answers[1]!.resolve('for user 1')
  await done
  expect(taken).toEqual(['for user 1'])
})

it('asks once more when the network is back, unless something stands there already or was refused', async () => {
  const network = new EventTarget()
  vi.stubGlobal('addEventListener', network.addEventListener.bind(network))
  const answers = [new Refused('no'), new Away('tunnel'), 'first', new Away('tunnel'), 'second']
  const ask = async () => {
    const answer = answers.shift()!
    if (answer instanceof Failure) throw answer
    return answer
  }
  const comeBack = async () => {
    network.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(loads.busy.value).toBe(false))
  }
  const expected = [
    { left: 4, taken: [] },
    { left: 2, taken: ['first'] },
    { left: 1, taken: ['first'] },
  ]
  for (const state of expected) {
    await loads.run(ask, take)
    await comeBack()
    expect({ left: answers.length, taken }).toEqual(state)
  }
})

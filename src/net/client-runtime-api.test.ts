import { beforeAll, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../server/local-server'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { provideTexts } from '../text/provide-texts'
import { textNow } from '../text/use-text'
import { ClientRuntimeApi } from './client-runtime-api'
import { testHttp } from './test-http'

beforeAll(async () => void (await provideTexts()))

function runtimeOf(answer: object) {
  const server = createLocalServer()
  Object.assign(server.state.runtime, answer)
  const api = new ClientRuntimeApi(testHttp(server.fetch), { channel: 'beta', storageNamespace: '' })
  return { server, api }
}

it.each([
  ['prod', 'mismatch'],
  ['staging', 'invalidResponse'],
])('refuses a server that calls itself %s', async (environment, failure) => {
  const { api } = runtimeOf({ environment })
  for (const _ of ['at first', 'later as well']) await expect(api.verify()).rejects.toMatchObject({ failure })
})

it('takes a server that is being replaced for one that is away, and says so', async () => {
  vi.useFakeTimers()
  const { api, server } = runtimeOf({})
  server.next('/api/v1/client/runtime', { status: 503, body: 'html', times: 'always' })
  const answer = expect(api.verify()).rejects.toMatchObject({
    failure: 'unavailable',
    message: textNow(VarnelErrorText).serviceUpdating,
  })
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  await answer
})

it('asks once for all who wait, and takes only a true for a feature', async () => {
  const { api, server } = runtimeOf({ features: { bookmark_positions: 'true', ai_collection: true } })
  await Promise.all([api.verify(), api.verify(), api.verify()])
  expect([api.bookmarkPositions, api.aiCollection, server.log.length]).toEqual([false, true, 1])
})

it('does not take the word of a server asked before the app went to the background', async () => {
  const { api, server } = runtimeOf({})
  const earlier = api.verify()
  api.invalidate()
  const later = api.verify()
  await expect(earlier).rejects.toMatchObject({ failure: 'unavailable' })
  await later
  await api.verify()
  expect(server.log).toHaveLength(2)
})

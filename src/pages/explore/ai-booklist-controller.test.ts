import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { VarnelInlineError } from '../../text/inline-error'
import type { AiBooklistController } from './ai-booklist-controller'
import * as page from './ai-booklist-page'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/reader/collection-generation-runs'
const soon = { interval: 1 }
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  vi.stubGlobal('document', new EventTarget())
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/explore/ai-booklist-create': async () => page })
  await signInTestReader(storage)
})

const open = (prompt?: string) => openTestPage<AiBooklistController>('/explore/ai-booklist-create', prompt)

/** The server is done at once with everything that it has begun. */
function finishRuns() {
  const startedAt = Date.now() - 60_000
  for (const [key, run] of server.state.generationRuns) server.state.generationRuns.set(key, { ...run, startedAt })
}

const begun = () => server.log.filter((request) => request.method === 'POST' && request.path.startsWith(path))

async function openReady(prompt = 'rain') {
  const controller = await open(prompt)
  await vi.waitFor(() => expect(server.state.generationRuns.size).toBe(1), soon)
  finishRuns()
  await vi.waitFor(() => expect(controller.generation.draft.value?.books.length).toBeGreaterThan(0), soon)
  await vi.waitFor(() => expect(controller.isBusy).toBe(false), soon)
  return controller
}

it('finds the wish and its books again after leaving, and saves them once', async () => {
  const first = await open('gentle stories for the rain')
  first.form.toggle('locales', 'zh-CN')
  await vi.waitFor(() => expect(server.state.generationRuns.size).toBe(1), soon)
  navigator.back()
  finishRuns()
  const controller = await open()
  expect([controller.form.prompt.value, controller.form.locales.value]).toEqual([
    'gentle stories for the rain',
    ['zh-CN'],
  ])
  await vi.waitFor(() => expect(controller.canSave).toBe(true), soon)
  await Promise.all([controller.save(), controller.save()])
  expect([controller.savedId, controller.canSave]).toEqual([expect.any(String), false])
  expect(begun().map((request) => request.path.replace(/[\w-]{36}/, 'ID'))).toEqual([path, `${path}/ID/save`])
})

it('finds the books with a second try when the server was out of order as the reader came back', async () => {
  await openReady()
  navigator.back()
  server.next(path, { status: 500 })
  const { generation, retry } = await open()
  await vi.waitFor(() => expect(generation.failure.value).not.toBeNull(), soon)
  await retry()
  expect([generation.draft.value?.books.length, begun().length]).toEqual([expect.any(Number), 1])
})

it('has saved a list that it cannot show afterwards', async () => {
  const controller = await openReady()
  server.next('/api/v1/reader/collections', { status: 500 })
  await controller.save()
  expect([controller.savedId, controller.saveFailure.value]).toEqual([expect.any(String), null])
})

it('asks for other books when the wish is the same, and makes a new list for another', async () => {
  const controller = await openReady()
  await Promise.race([controller.generate(), vi.waitFor(() => expect(begun().length).toBe(2), soon)])
  finishRuns()
  await vi.waitFor(() => expect(controller.isBusy).toBe(false), soon)
  controller.form.toggle('categories', 'fantasy')
  void controller.generate()
  await vi.waitFor(() => expect(begun().length).toBe(3), soon)
  expect(begun().map((request) => request.path.endsWith('/regenerate'))).toEqual([false, true, false])
  expect(begun()[2]?.body).toMatchObject({ prompt: 'rain', category_keys: ['fantasy'] })
})

it('sends a request that got lost again under its old name', async () => {
  server.next(path, { drop: 'answer' })
  await open('rain')
  await vi.waitFor(() => expect(begun().length).toBeGreaterThan(1), soon)
  const names = begun().map(({ body }) => (body as { client_request_id: string }).client_request_id)
  expect([new Set(names).size, server.state.generationRuns.size]).toEqual([1, 1])
})

it('keeps the books in sight when some of them are gone, but offers no more to save them', async () => {
  const controller = await openReady()
  server.next(path, { status: 409, code: 'generation_candidate_stale' })
  await controller.save()
  expect(controller.saveFailure.value && VarnelInlineError.value(controller.saveFailure.value)).toContain('gone')
  expect([controller.canSave, controller.generation.draft.value?.books.length]).toEqual([false, expect.any(Number)])
})

it('shows nothing of it to the next reader, and loads lists to choose from all the same', async () => {
  const controller = await openReady('my secret wish')
  const genres = controller.loadGenres()
  controller.generation.forget()
  await genres
  expect(controller.genres.value?.length).toBeGreaterThan(0)
  storage.clearAuthToken()
  expect([controller.form.prompt.value, controller.generation.draft.value]).toEqual(['', null])
})

it('goes on with what was asked for just before the reader left', async () => {
  server.next(path, { delayMs: 50 })
  await open('rain')
  await vi.waitFor(() => expect(begun().length).toBe(1), soon)
  navigator.back()
  const controller = await open()
  await vi.waitFor(() => expect(controller.generation.run.value).not.toBeNull(), soon)
  expect([begun().length, server.state.generationRuns.size]).toEqual([2, 1])
})

import { beforeEach, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from './local-server'
import { askAs } from './test-client'

let server: LocalServer
beforeEach(() => {
  server = createLocalServer()
})

async function post(path: string, body: object) {
  const headers = { 'content-type': 'application/json', 'x-varnel-locale': 'en' }
  const request = new Request(`https://api.example${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  const answer = await server.fetch(request)
  return { status: answer.status, json: await answer.json() }
}

const credentials = { identifier: 'reader@varnel.example', password: 'paper-and-ink' }

it('takes a refresh token once', async () => {
  const { json } = await post('/api/v1/auth/login', credentials)
  const { refresh_token } = json
  expect((await post('/api/v1/auth/refresh', { refresh_token })).status).toBe(200)
  const again = await post('/api/v1/auth/refresh', { refresh_token })
  expect([again.status, again.json.error.code]).toEqual([401, 'invalid_refresh_token'])
})

const newcomer = { email: 'new@varnel.example', password: 'long enough', terms_accepted: true, age_band: 'adult' }

it.each([
  ['login', { ...credentials, password: 'no' }, 401, 'invalid_credentials'],
  ['login', { identifier: ' ' }, 400, 'field_required'],
  ['register', { ...newcomer, terms_accepted: 'true' }, 400, 'terms_acceptance_required'],
  ['register', { ...newcomer, age_band: 'teen_16_17' }, 403, 'guardian_consent_required'],
  ['register', newcomer, 400, 'verification_code_required'],
])('%s with %j is refused', async (path, body, status, code) => {
  const answer = await post(`/api/v1/auth/${path}`, body)
  expect([answer.status, answer.json.error.code]).toEqual([status, code])
})

it('answers in reverse order when told to', async () => {
  server.next('/api/v1/client', { reorder: 3 })
  const answered: number[] = []
  const ask = (index: number) =>
    server.fetch(new Request('https://api.example/api/v1/client/runtime')).then(() => answered.push(index))
  await Promise.all([1, 2, 3].map(ask))
  expect(answered).toEqual([3, 2, 1])
})

it('calls a book that was read the same as its own page does, in the language asked for', async () => {
  const ask = askAs(server, 'lin-wan')
  const { items } = (await ask('GET', 'reader/reading-history?locale=en')).json
  const pages = items.map(({ work_id }: { work_id: string }) => ask('GET', `reader/works/${work_id}?locale=en`))
  const titles = (await Promise.all(pages)).map(({ json }) => json.title)
  expect(items.map(({ title }: { title: string }) => title)).toEqual(titles)
  expect(titles.length).toBeGreaterThan(0)
})

it('counts the reader’s own shelf among those that hold a work: after a new start, one was missing', async () => {
  const ask = askAs(server, 'lin-wan')
  const [{ work_id }] = (await ask('GET', 'reader/bookshelf')).json.items
  const count = async () => (await ask('GET', `reader/works/${work_id}`)).json.stats.bookshelf_count
  const before = await count()
  await ask('DELETE', `reader/bookshelf/items/${work_id}`)
  expect(await count()).toBe(before - 1)
})

import { expect, it, vi } from 'vitest'
import { httpTransport } from './http'
import { carriedAddress } from './http-address'
import type { HttpRequest } from './http-transport'

const world = { 'x-local-world': 'http-transport' }
const server = import.meta.env.VITE_API_BASE_URL

const send = (request: Partial<HttpRequest> & { path: string }) =>
  httpTransport({ method: 'GET', url: server + request.path, headers: new Headers(world), ...request })

const loseNext = (path: string) =>
  fetch('/local-server/control/next', {
    method: 'POST',
    headers: world,
    body: JSON.stringify({ path, drop: 'request' }),
  })

it('reaches the server behind the page by its public address', async () => {
  const answer = await send({ path: '/api/v1/client/runtime' })
  expect([answer.status, JSON.parse(String(answer.body)).environment]).toEqual([200, 'beta'])
  expect(carriedAddress('https://elsewhere.example/a.png')).toBe('https://elsewhere.example/a.png')
})

it('tells how far an upload has come and reads a refusal', async () => {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(2_000_000)]), 'book.epub')
  const onSendProgress = vi.fn()
  const answer = await send({ path: '/api/v1/auth/login', method: 'POST', body: form, onSendProgress })
  expect([answer.status, answer.headers.get('content-type')]).toEqual([400, 'application/json'])
  const [sent, total] = onSendProgress.mock.lastCall!
  expect(sent).toBe(total)
  expect(total).toBeGreaterThan(2_000_000)
})

it.each([undefined, new Uint8Array(10)])('reports a lost connection, sending %o', async (body) => {
  await loseNext('/api/v1/auth/logout')
  const request = send({ path: '/api/v1/auth/logout', method: 'POST', body })
  await expect(request).rejects.toMatchObject({ kind: 'connection' })
})

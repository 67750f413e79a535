import { beforeAll, describe, expect, it } from 'vitest'
import { provideTexts } from '../text/provide-texts'
import { apiPath } from './api-path'
import { BackendApiError, backendMessageOr, parseErrorEnvelope } from './backend-api-error'

beforeAll(async () => void (await provideTexts()))

const codes = new Set(['conflict', 'session_inactive'])

describe('an error answer', () => {
  it.each([
    [{ error: { code: 'odd', message: 'No' } }, { code: 'unknown_error', message: 'No' }],
    [{ error: { code: 'conflict' } }, { code: 'conflict', message: 'conflict' }],
    [{ error: { message_key: 'a.b' } }, { code: 'unknown_error', messageKey: 'a.b', message: 'a.b' }],
    [
      { message: '', detail: 'Why' },
      { code: 'unknown_error', message: 'Why' },
    ],
    ['<html>', { code: 'unknown_error', message: 'Bad Gateway', payload: '<html>' }],
    ['{"error":{"code":"conflict","message":"No"}}', { code: 'conflict', message: 'No' }],
    [
      { error: { code: 'conflict', params: { reason: 'deadlock', tries: 3 } } },
      { isDeadlock: true, params: { reason: 'deadlock', tries: '3' } },
    ],
    [{ error: { code: 'session_inactive' } }, { isSessionExpired: true }],
  ])('%j', (data, expected) => {
    expect(parseErrorEnvelope(data, 'Bad Gateway', codes, 502)).toMatchObject(expected)
  })

  it('shows our own words where the server sent none', () => {
    expect(backendMessageOr(new BackendApiError({ code: 'x', message: ' ' }), 'Try again')).toBe('Try again')
  })
})

describe('a request path', () => {
  it('keeps an id in its segment', () => {
    expect(apiPath`/api/v1/works/${'a/b?c#d'}/chapters/${7}`).toBe('/api/v1/works/a%2Fb%3Fc%23d/chapters/7')
  })

  it.each(['', '.', '..'])('refuses the id %j, which would reach another resource', (id) => {
    expect(() => apiPath`/api/v1/works/${id}`).toThrow(BackendApiError)
  })
})

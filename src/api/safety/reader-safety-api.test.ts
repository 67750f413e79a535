import { beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { newReaderId, signedInHttp } from '../test-account'
import { ReaderSafetyApi } from './reader-safety-api'
import { SafetyTarget } from './safety-target'

beforeAll(async () => void (await provideTexts()))

let server: LocalServer
let api: ReaderSafetyApi
beforeEach(() => {
  server = createLocalServer()
  api = new ReaderSafetyApi(signedInHttp(server, newReaderId))
})

describe('safety', () => {
  it('keeps reports, each once while it is looked at', async () => {
    const target = new SafetyTarget('essay_comment', 'c1', 'author')
    const report = await api.report(target, 'spam', ' ')
    expect(server.log.at(-1)?.body).toEqual({ target_type: 'essay_comment', target_id: 'c1', reason_code: 'spam' })
    expect(report).toMatchObject({ target: { type: 'essay_comment', targetId: 'c1' }, reason: 'spam', status: 'open' })
    await expect(api.report(target, 'hate', '')).rejects.toMatchObject({ code: 'conflict' })
    expect(await api.reports().ask()).toEqual([report])
  })

  it('blocks users and lets them back', async () => {
    await api.setBlocked('a/b', true)
    await api.setBlocked('c', true)
    expect(await api.blockedUsers().ask()).toEqual(['a/b', 'c'])
    await api.setBlocked('a/b', false)
    expect(await api.blockedUsers().ask()).toEqual(['c'])
    await expect(api.setBlocked('', true)).rejects.toMatchObject({ code: 'bad_request' })
  })

  it('takes the same words to the service once', async () => {
    const ticket = { body: 'Hello', category: 'general', contactEmail: '', idempotencyKey: 'k' }
    await api.submitFeedback(ticket)
    await api.submitFeedback(ticket)
    expect([server.log.at(-1)?.body, server.state.feedback.size]).toEqual([{ category: 'general', body: 'Hello' }, 1])
  })

  const report = { report_id: 'r', target_type: 'work', target_id: 'w', reason_code: 'spam', status: 'open' }

  it.each<[string, (api: ReaderSafetyApi) => Promise<unknown>, unknown]>([
    ['a report without a true reason', (api) => api.reports().ask(), [report, { ...report, reason_code: 'Spam' }]],
    ['a report whose id is no text', (api) => api.reports().ask(), [{ ...report, report_id: 17 }]],
    ['a blocked user who is not blocked', (api) => api.blockedUsers().ask(), [{ user_id: 'a', blocked: false }]],
    ['the block of another user', (api) => api.setBlocked('a', true), { user_id: 'b', blocked: true }],
  ])('refuses an answer with %s', async (_case, call, answer) => {
    const http = testHttp(async () => Response.json(answer), { tokenProvider: () => 'token' })
    await expect(call(new ReaderSafetyApi(http))).rejects.toMatchObject({ code: 'unknown_error', httpStatus: null })
  })
})

it.each([
  ['user', 'me', null, true],
  ['user', 'other', 'me', false],
  ['work_comment', 'c', 'me', true],
  ['work_comment', 'c', null, false],
  ['work', 'w', 'me', false],
] as const)('a %s %s by %s is the reader’s own: %s', (type, id, author, expected) => {
  const target = new SafetyTarget(type, id, author)
  expect([target.isSelfOf('me'), target.isSelfOf(null)]).toEqual([expected, false])
})

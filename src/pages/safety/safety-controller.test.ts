import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { SafetyTarget } from '../../api/safety/safety-target'
import { testReader } from '../../api/test-account'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { provide } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { responseCache } from '../../net/response-cache'
import { memoryResponseCache } from '../../net/test-http'
import { VarnelInlineError } from '../../text/inline-error'
import type { SafetyController } from './safety-controller'
import * as safetyPage from './safety-page'

const reportsPath = '/api/v1/reader/reports'
const comment = new SafetyTarget('work_comment', 'comment-1', 'author-1')
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  const pages = { '/safety': async () => safetyPage, '/explore': blankPage }
  await signInTestReader(await startTestDevice(server.fetch, pages))
})

async function openSafety(target?: SafetyTarget): Promise<SafetyController> {
  const controller = await openTestPage<SafetyController>('/safety', target)
  await vi.waitFor(() => expect(controller.isLoading.value).toBe(false), { interval: 1 })
  return controller
}

const errorOf = ({ error }: SafetyController) => error.value && VarnelInlineError.value(error.value)

describe('a report', () => {
  it('needs a reason, is sent once, and can be made again when the first was dealt with', async () => {
    const controller = await openSafety(comment)
    expect(controller.canSubmit.value).toBe(false)
    controller.reason.value = 'spam'
    controller.details.value = ' Look '
    await controller.submit()
    expect(server.log.at(-1)?.body).toMatchObject({ target_id: 'comment-1', reason_code: 'spam', details: 'Look' })
    expect([controller.alreadyReported.value, controller.canSubmit.value, controller.details.value]).toEqual([
      true,
      false,
      '',
    ])
    navigator.back()
    const again = await openSafety(comment)
    expect([again.reports.value, again.alreadyReported.value]).toEqual([controller.reports.value, true])

    const reader = server.state.accounts.byId(testReader.userId)!
    const resolved = server.state.reports.of(reader).map((report) => ({ ...report, status: 'resolved' }))
    server.state.reports.set(reader, resolved)
    await again.loadRecords()
    expect(again.alreadyReported.value).toBe(false)
  })

  it.each([
    [2000, true],
    [2001, false],
  ])('may tell details of %i characters: %s', async (length, expected) => {
    const controller = await openSafety(comment)
    controller.reason.value = 'other'
    controller.details.value = '📚'.repeat(length)
    expect(controller.canSubmit.value).toBe(expected)
  })

  it('cannot be made of oneself or one’s own words', async () => {
    const controller = await openSafety(new SafetyTarget('essay', 'essay-1', testReader.userId))
    controller.reason.value = 'spam'
    expect([controller.canSubmit.value, controller.blockableUserId]).toEqual([false, null])
  })
})

describe('a block', () => {
  it('leaves what the blocked user wrote behind, also where the device has kept it', async () => {
    const cache = provide(responseCache, memoryResponseCache())
    cache.write('a book', 'with their comment')
    void navigator.push('/explore')
    const controller = await openSafety(comment)
    await controller.setBlocked('author-1', true)
    expect([navigator.pages.map(({ name }) => name), cache.readEntry('a book')]).toEqual([['/'], null])
  })

  it('can be taken back', async () => {
    const reader = server.state.accounts.byId(testReader.userId)!
    server.state.blockedUsers.set(reader, ['author-1', 'author-2'])
    const controller = await openSafety()
    await controller.setBlocked('author-1', false)
    expect([controller.blockedUserIds.value, server.state.blockedUsers.of(reader)]).toEqual([
      ['author-2'],
      ['author-2'],
    ])
    expect(navigator.currentRoute).toBe('/safety')
  })

  it('shows how things stand when no answer came, and sends nothing more before it knows', async () => {
    const controller = await openSafety(comment)
    controller.reason.value = 'spam'
    server.next(reportsPath, { drop: 'answer' })
    await controller.submit()
    expect([controller.alreadyReported.value, controller.reports.value.length]).toEqual([true, 1])
    server.next('/api/v1/reader', { drop: 'request', times: 'always' })
    await inNoTime(() => controller.setBlocked('author-1', true))
    expect([errorOf(controller), controller.canBlock.value]).toEqual([expect.stringMatching(/./), false])
    server.recover()
    await controller.loadRecords()
    expect([errorOf(controller), controller.canBlock.value, controller.isBlocked('author-1')]).toEqual([
      null,
      true,
      false,
    ])
  })
})

it('does not claim that there are no records when they could not be had', async () => {
  server.next(reportsPath, { status: 500 })
  const controller = await openSafety()
  expect([errorOf(controller), controller.hasLoaded.value]).toEqual([
    'We’re having trouble right now. Try again later.',
    false,
  ])
  await controller.loadRecords()
  expect([errorOf(controller), controller.hasLoaded.value]).toEqual([null, true])
})

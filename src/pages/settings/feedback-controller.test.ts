import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { FeedbackArgs } from '../../common/route-arguments/settings-routes'
import { signInTestReader, startTestDevice } from '../../common/test-device'
import { FeedbackController } from './feedback-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
})

it('counts a message once whose answer was lost, and a changed one as another', async () => {
  const feedback = new FeedbackController(new FeedbackArgs('translation', '《灯河》：“渡船”'))
  server.next('/api/v1/reader/feedback-tickets', { drop: 'answer', times: 'always' })
  expect(await feedback.submit()).toBe(false)
  expect([feedback.sending.error.value !== null, feedback.body.value]).toEqual([true, '《灯河》：“渡船”'])
  server.recover()
  expect(await feedback.submit()).toBe(true)
  expect([server.state.feedback.size, feedback.canSubmit.value]).toEqual([1, false])
  feedback.body.value = '又一处'
  feedback.email.value = 'me@home.example'
  await feedback.submit()
  expect([...server.state.feedback.values()]).toMatchObject([
    { category: 'translation', body: '《灯河》：“渡船”' },
    { category: 'translation', body: '又一处', contact_email: 'me@home.example' },
  ])
})

it('sends nothing that is blank or too long, counted in characters', () => {
  const feedback = new FeedbackController(new FeedbackArgs('content', '🌙'.repeat(4001)))
  expect([[...feedback.body.value].length, feedback.canSubmit.value]).toEqual([4000, true])
  feedback.body.value += '🌙'
  expect(feedback.canSubmit.value).toBe(false)
  feedback.body.value = '  '
  expect(feedback.canSubmit.value).toBe(false)
})

it('asks before a message gets lost, but not before the words that it began with do', async () => {
  const feedback = new FeedbackController(new FeedbackArgs('translation', '《灯河》：“渡船”'))
  expect(feedback.hasChanges()).toBe(false)
  feedback.body.value += '应为“摆渡”'
  expect(feedback.hasChanges()).toBe(true)
  await feedback.submit()
  expect(feedback.hasChanges()).toBe(false)
})

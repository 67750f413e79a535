import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { newReaderId, testReader } from '../../api/test-account'
import { EssayDetailArgs, EssayTopicArgs } from '../../common/route-arguments/essay-routes'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { sectionsOf } from './essay-article'
import type { EssayDetailController } from './essay-detail-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const toasts = vi.spyOn(VarnelToast, 'show')
const kind = 'essay_comment'
let server: LocalServer

beforeEach(async () => {
  toasts.mockClear()
  server = createLocalServer()
  const load = {
    '/essay-detail': () => import('./essay-detail-page'),
    '/essay-detail/topic': () => import('./essay-topic-page'),
  }
  await signInTestReader(await startTestDevice(server.fetch, load))
})

const account = (id: string) => server.state.accounts.byId(id)!
const essayWithoutComments = () => {
  const [essay] = server.state.essays()
  for (const post of server.state.posts.of(kind)) if (post.place === essay!.id) server.state.posts.remove(post)
  return essay!.id
}
const write = (place: string, body: string, parentId?: string) =>
  server.state.posts.add(account(newReaderId), { kind, place, body, parentId })
const open = async (essayId: string, place = {}) => {
  const page = await openTestPage<EssayDetailController>('/essay-detail', new EssayDetailArgs(essayId, place))
  await vi.waitFor(() => expect(page.essay.value).not.toBeNull())
  return page
}

it('leads from a notice to a reply on the third page, whose comment then stands first', async () => {
  const essayId = essayWithoutComments()
  for (let no = 0; no < 50; no++) write(essayId, `No. ${no}`)
  const wanted = server.state.posts.under(kind, essayId, null)[44]!
  const replies = Array.from({ length: 25 }, (_, no) => write(essayId, `Reply ${no}`, wanted.id))
  const { comments } = await open(essayId, { commentId: wanted.id, replyId: replies[23]!.id })
  await vi.waitFor(() => expect(comments.focusedId.value).toBe(replies[23]!.id))
  const [first] = comments.comments.items.value
  expect([first?.commentId, comments.repliesOf(first!).length]).toEqual([wanted.id, 25])
  expect(navigator.top.peek()?.kind).toBe('sheet')
})

it('says when the comment is gone, and when nobody could look', async () => {
  const essayId = essayWithoutComments()
  write(essayId, 'Another one')
  await open(essayId, { commentId: essayId })
  await vi.waitFor(() => expect(toasts).toHaveBeenLastCalledWith('This comment is gone'))
  navigator.pop()
  server.next(`/api/v1/reader/essays/${essayId}/comments`, { status: 500, times: 'always' })
  await open(essayId, { commentId: 'x' })
  await vi.waitFor(() => expect(toasts).toHaveBeenLastCalledWith('Couldn’t load the comments'))
  expect(navigator.top.peek()?.kind).toBe('page')
})

it('keeps what was written while the list was on its way, and counts replies with their comment', async () => {
  const essayId = essayWithoutComments()
  write(essayId, 'First')
  const page = await open(essayId)
  const { comments } = page
  await comments.load()
  const [other] = comments.comments.items.value
  const reload = comments.comments.refresh()
  comments.draft.value = ' Hello '
  const sending = comments.submit()
  await Promise.all([reload, sending])
  const bodies = () => comments.comments.items.value.map(({ body }) => body)
  expect([bodies(), page.commentCount, comments.draft.value]).toEqual([['Hello', 'First'], 2, ''])

  comments.answer(other!, other!)
  comments.draft.value = 'Indeed'
  await comments.submit()
  const [own, answered] = comments.comments.items.value
  expect(comments.repliesOf(answered!).map(({ body }) => body)).toEqual(['Indeed'])
  expect([answered!.replyCount, page.commentCount]).toEqual([1, 3])

  const before = server.log.length
  await Promise.all([comments.remove(own!), comments.remove(own!)])
  expect([bodies(), page.commentCount, server.log.length - before]).toEqual([['First'], 2, 1])
  server.next(`/api/v1/reader/essays/${essayId}/comments`, { drop: 'answer' })
  comments.draft.value = 'First'
  expect([await comments.submit(), bodies()]).toEqual([true, ['First', 'First']])
  comments.draft.value = '😀'.repeat(2001)
  expect([await comments.submit(), comments.sending.words]).toEqual([false, expect.stringContaining('too long')])
})

it('lists and counts a reply that has arrived after all, and counts none whose comment was deleted meanwhile', async () => {
  const essayId = essayWithoutComments()
  const page = await open(essayId)
  const { comments } = page
  const path = `/api/v1/reader/essays/${essayId}/comments`
  comments.draft.value = 'Mine'
  await comments.submit()
  const [mine] = comments.comments.items.value
  const reply = (body: string) => {
    comments.answer(mine!, mine!)
    comments.draft.value = body
    return comments.submit()
  }
  await comments.loadReplies(mine!)
  server.next(path, { drop: 'answer' })
  server.next(`${path}/${mine!.commentId}/replies`, { status: 500 })
  expect([await reply('Rain'), await reply('More rain')]).toEqual([false, false])
  await vi.waitFor(() => expect(page.commentCount).toBe(2))
  expect(comments.repliesOf(comments.comments.items.value[0]!).map(({ body }) => body)).toEqual(['Rain'])

  server.next(path, { delayMs: 100 })
  const sending = reply('Late')
  await vi.waitFor(() => expect(server.state.posts.of(kind).at(-1)?.body).toBe('Late'))
  await comments.remove(mine!)
  await sending
  expect(page.commentCount).toBe(0)
})

it('takes no comment for sent because its writer said the same long ago', async () => {
  const essayId = essayWithoutComments()
  vi.useFakeTimers({ toFake: ['Date'], now: 0 })
  server.state.posts.add(account(testReader.userId), { kind, place: essayId, body: 'Thanks' })
  vi.useRealTimers()
  for (let no = 0; no < 20; no++) write(essayId, `No. ${no}`)
  const { comments } = await open(essayId)
  await comments.load()
  comments.draft.value = 'Thanks'
  server.next(`/api/v1/reader/essays/${essayId}/comments`, { drop: 'request' })
  expect([await comments.submit(), comments.draft.value]).toEqual([false, 'Thanks'])
})

it('closes its own page when the essay is deleted, wherever the reader is by then', async () => {
  const essay = server.state.essays().find(({ topics }) => topics.length > 0)!
  server.state.setEssays(server.state.essays().map((it) => (it === essay ? { ...it, userId: testReader.userId } : it)))
  const [topic] = essay.topics
  const page = await open(essay.id)
  server.next(`/api/v1/reader/essays/${essay.id}`, { delayMs: 50 })
  const removal = page.remove()
  const above = await openTestPage('/essay-detail/topic', new EssayTopicArgs(topic!))
  await removal
  expect([page.isClosed, navigator.top.peek()?.controller]).toEqual([true, above])
})

it('puts pictures together that follow each other', () => {
  const image = { imageId: '', url: '', width: null, height: null }
  const shape = sectionsOf({ blocks: [{ text: 'a' }, { image }, { image }, { text: 'b' }, { image }] })
  expect(shape.map((section) => ('images' in section ? section.images.length : section.text))).toEqual(['a', 2, 'b', 1])
})

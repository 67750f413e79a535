import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { essaySession } from '../../common/essays/essay-session'
import { returnToMainPage } from '../../common/guest/guest-navigation'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { EssayCommentSession } from './essay-comment-session'
import { EssayComposeController } from './essay-compose-controller'

const app = vi.hoisted(() => ({ leave: () => {} }))
vi.mock('../../platform/app-lifecycle', () => ({
  listenToLifecycle({ paused = () => {} }) {
    app.leave = paused
    return () => {}
  },
}))

const path = '/api/v1/reader/essays'
const route = '/create-center/essay-compose'
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, {
    [route]: () => import('./essay-compose-page'),
    '/essay-detail': blankPage,
  })
  await signInTestReader(storage)
})

const open = (essayId?: string) => openTestPage<EssayComposeController>(route, essayId)
const ownEssays = async () => (await find(readerEssayApi).userEssays(storage.userId!).ask()).items

it('publishes a new essay once when the answer is lost, and leads to it', async () => {
  const essay = await open()
  expect([essay.canPublish.value, essay.hasChanges()]).toEqual([false, false])
  essay.title.value = '雨天的书'
  essay.text.value = ' 一直读到灯亮。 #雨 #海'
  expect([essay.canPublish.value, essay.hasChanges()]).toEqual([true, true])
  const before = (await ownEssays()).length
  server.next(path, { drop: 'answer' })
  await inNoTime(essay.publish)
  const essays = await ownEssays()
  expect([essays.length - before, navigator.currentRoute]).toEqual([1, '/essay-detail'])
  expect(essays[0]?.topics.map(({ displayName }) => displayName)).toEqual(['雨', '海'])
})

it('changes an essay, keeps the topics that its words never named, and stays when the server refuses', async () => {
  const { essayId } = await find(readerEssayApi).create({
    title: null,
    blocks: [{ text: '一 #雨' }],
    topics: ['雨', '海'],
  })
  const essay = await open(essayId)
  await vi.waitFor(() => expect(essay.text.peek()).toBe('一 #雨'))
  expect(essay.hasChanges()).toBe(false)
  essay.text.value = '一 #灯'
  server.next(`${path}/${essayId}`, { status: 422 })
  await essay.publish()
  expect([essay.error.value === null, essay.text.peek(), essay.canPublish.value]).toEqual([false, '一 #灯', true])
  await essay.publish()
  const { plainText, topics } = await find(readerEssayApi).detail(essayId).ask()
  expect([plainText, topics.map(({ displayName }) => displayName)]).toEqual(['一 #灯', ['灯', '海']])
  expect(navigator.currentRoute).toBe('/')
})

it('lets its author comment on an essay while nobody knows whether a change of it has arrived', async () => {
  const { createComment, create } = find(readerEssayApi)
  const { essayId } = await create({ title: null, blocks: [{ text: '一' }], topics: [] })
  await createComment(essayId, 'First')
  const essay = await open(essayId)
  await vi.waitFor(() => expect(essay.text.peek()).toBe('一'))
  essay.text.value = '二'
  server.next(`${path}/${essayId}`, { drop: 'answer', times: 4 })
  await inNoTime(essay.publish)
  const comments = new EssayCommentSession(essay, essayId)
  comments.draft.value = 'Second'
  expect(await comments.submit()).toBe(true)
})

it('keeps an essay whose author is signed out while they write, until they are done with it', async () => {
  const { essayId } = await find(readerEssayApi).create({ title: null, blocks: [{ text: '一' }], topics: [] })
  for (const id of [undefined, essayId]) {
    const essay = await open(id)
    await vi.waitFor(() => expect(essay.isLoading.value).toBe(false))
    essay.title.value = '夜'
    essay.text.value = '一直写到天亮'
    storage.clearAuthToken()
    returnToMainPage()
    await signInTestReader(storage)
    const again = await open(id)
    await vi.waitFor(() => expect(again.isLoading.value).toBe(false))
    expect([again.title.peek(), again.text.peek(), again.hasChanges()]).toEqual(['夜', '一直写到天亮', true])
    await again.publish()
    returnToMainPage()
  }
  expect((await open()).text.peek()).toBe('')
})

it('keeps an essay from when its author leaves the app, which may end there', async () => {
  const essay = await open()
  essay.text.value = '一直写到天亮'
  app.leave()
  const again = new EssayComposeController()
  await vi.waitFor(() => expect([again.isLoading.value, again.text.peek()]).toEqual([false, '一直写到天亮']))
})

it('writes topics where the author is, up to five', async () => {
  const { topics, text } = await open()
  const at = (written: string) => {
    const caret = written.indexOf('|')
    const place = { text: written.replace('|', ''), selection: { start: caret, end: caret } }
    text.value = place.text
    topics.follow(place)
    return place
  }
  const shown = (edited: ReturnType<typeof topics.begin>) =>
    edited && `${edited.text.slice(0, edited.caret)}|${edited.text.slice(edited.caret)}`
  expect(shown(topics.begin(at('雨|')))).toBe('雨 #|')
  expect(shown(topics.begin(at('雨 #|')))).toBeNull()
  expect(shown(topics.write(at('#雨|天 了'), '海'))).toBe('#海 |了')
  expect(shown(topics.write(at('#a #b #c #d #e|'), 'f'))).toBe('#a #b #c #d #f |')
  expect(shown(topics.begin(at('#a #b #c #d #e |')))).toBeNull()
  expect(shown(topics.begin(at('a#b|')))).toBe('a#b #|')
})

it('tells of topics that the author has met how many essays they have', async () => {
  find(essaySession).noteTopicCount({ key: '夜雨', displayName: '夜雨' }, 12)
  const { topics } = await open()
  topics.follow({ text: '#夜', selection: { start: 2, end: 2 } })
  expect(topics.suggestions.value).toContainEqual(expect.objectContaining({ name: '夜雨', essayCount: 12 }))
})

it('counts what the server counts, also between pictures', async () => {
  const halves = [{ text: '长'.repeat(2500) }, { text: '短'.repeat(2500) }]
  const { essayId } = await find(readerEssayApi).create({ title: null, blocks: halves, topics: [] })
  const essay = await open(essayId)
  await vi.waitFor(() => expect([essay.length.value, essay.canPublish.value]).toEqual([5000, true]))
  essay.text.value = essay.text.peek().replace('短', '\n\n中')
  expect([essay.length.value, essay.canPublish.value]).toEqual([5000, true])
  await essay.publish()
  expect((await find(readerEssayApi).detail(essayId).ask()).plainText).toContain('长\n\n中')
})

import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { askAs } from '../../../../server/test-client'
import { authorWorkApi } from '../../../api/publishing/author-work-api'
import { draftStore } from '../../../common/authoring/draft-store'
import { inNoTime, signInTestReader, startTestDevice } from '../../../common/test-device'
import { onChange } from '../../../core/on-change'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { responseCache } from '../../../net/response-cache'
import { Failure } from '../../../platform/failure'
import { ChapterComposer } from './chapter-composer'
import { CreatorWorkController } from './work-controller'

const chosen = vi.hoisted(() => ({ file: null as File | null }))
vi.mock('../../../platform/pick-file', async (load) => ({
  ...(await load<typeof import('../../../platform/pick-file')>()),
  pickFile: async () => chosen.file,
}))
const app = vi.hoisted(() => ({ leave: () => {} }))
vi.mock('../../../platform/app-lifecycle', () => ({
  listenToLifecycle({ paused }: { readonly paused?: () => void }) {
    if (paused) app.leave = paused
    return () => {}
  },
}))

let server: LocalServer
let elsewhere: ReturnType<typeof askAs>

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  elsewhere = askAs(server, 'lin-wan')
})

/** The work is there as the server has it: this device has kept nothing of it. */
async function open(title: string): Promise<CreatorWorkController> {
  const works = await find(authorWorkApi).list().ask()
  find(responseCache).clear()
  const controller = new CreatorWorkController(works.find((work) => work.title === title)!.workId)
  await vi.waitFor(() => expect(controller.core.detail.peek()).not.toBeNull())
  return controller
}

const titles = ({ core }: CreatorWorkController) => core.chapters.peek().map(({ title }) => title)

it('keeps chapters while they are typed, and gives them to the work once, whatever becomes of the answer', async () => {
  const work = await open('纸船客栈')
  const first = new ChapterComposer(work.core)
  first.title.value = '第四只船'
  first.body.value = '雨停了。'
  first.add()
  first.body.value = '船也停了。'
  first.close()
  const composer = new ChapterComposer(work.core)
  expect([composer.chapters.peek().length, composer.body.peek(), composer.numberOf(1)]).toEqual([2, '船也停了。', 5])

  server.next(`/api/v1/author/works/${work.core.workId}/chapter-batches`, { drop: 'answer' })
  expect(await inNoTime(composer.send)).toBe(true)
  expect(titles(work).slice(3)).toEqual(['第四只船', 'Chapter 5'])
  expect([composer.body.peek(), find(draftStore).all.peek()]).toEqual(['', []])
})

it('gives several chapters to a work on a line that loses each answer once', async () => {
  const met = new Set<string>()
  const loseAnswers = async (request: Request) => {
    const answer = await server.fetch(request)
    if (request.method === 'GET' || request.url.includes('/auth/') || met.has(request.url)) return answer
    met.add(request.url)
    throw new TypeError('Failed to fetch')
  }
  await signInTestReader(await startTestDevice(loseAnswers))
  const work = await open('纸船客栈')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '雨停了。'
  composer.add()
  composer.body.value = '船也停了。'
  expect([await inNoTime(composer.send), titles(work).length]).toEqual([true, 5])
})

it('gives chapters to a work in their order, also when one has a picture', async () => {
  const work = await open('纸船客栈')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '雨停了。'
  composer.title.value = '雨'
  composer.add()
  composer.body.value = `船也停了。\n\n![船](varnel-epub:${'a'.repeat(64)})`
  composer.title.value = '船'
  expect(await composer.send()).toBe(true)
  expect(titles(work).slice(3)).toEqual(['雨', '船'])
})

it('gives a chapter to a work from a device that can keep no more', async () => {
  const work = await open('纸船客栈')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '雨停了。'
  vi.spyOn(find(localStorageService), 'recordSaved').mockRejectedValue(new Failure('full'))
  expect([await composer.send(), titles(work).length]).toEqual([true, 4])
})

it('locks a chapter whose fate nobody knows, and lets it go when it has arrived, while its author writes another', async () => {
  const work = await open('纸船客栈')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '雨停了。'
  const path = `/api/v1/author/works/${work.core.workId}/chapters`
  server.next(path, { drop: 'answer' })
  server.next(path, { status: 503, times: 'always' })
  await inNoTime(async () => {
    expect(await composer.send()).toBe(false)
    expect([composer.isChecking.value, composer.canWrite.value, composer.body.peek()]).toEqual([
      true,
      false,
      '雨停了。',
    ])
    composer.add()
    expect(composer.canWrite.value).toBe(true)
    composer.body.value = '船也停了。'
    server.recover()
    await new Promise<void>((resolve) =>
      onChange(
        () => composer.isChecking.value,
        () => resolve(),
      ),
    )
  })
  await work.core.reload()
  expect([titles(work).length, composer.body.peek(), composer.chapters.peek().length]).toEqual([4, '船也停了。', 1])
  composer.close()
  expect(new ChapterComposer(work.core).body.peek()).toBe('船也停了。')
})

it('tells what another device has changed, and merges it with what the author has typed', async () => {
  const work = await open('纸船客栈')
  const { core, facts } = work
  facts.summary.value = '河边有一家客栈。'
  const { rowVersion } = core.work.peek()!
  const path = `author/works/${core.workId}`
  await elsewhere('PATCH', path, { title: '客栈', creator_summary: '住一晚。', expected_version: rowVersion })
  expect([await facts.save(), core.hasConflict.value, facts.canSave.value]).toEqual([false, true, false])
  expect([facts.title.peek(), facts.summary.peek(), work.hasChanges()]).toEqual(['客栈', '河边有一家客栈。', true])
  await core.acceptConflict()
  server.next(`/api/v1/${path}`, { drop: 'answer' })
  expect([await facts.save(), work.hasChanges()]).toEqual([true, false])
  const { title, creatorSummary } = core.work.peek()!
  expect([title, creatorSummary]).toEqual(['客栈', '河边有一家客栈。'])
})

it('takes a new price for no change by another device', async () => {
  const { core, facts, price } = await open('纸船客栈')
  await price.save({ chapterPriceCoins: 12, workUnlockPriceCoins: null })
  facts.title.value = '客栈'
  expect([await facts.save(), core.hasConflict.value]).toEqual([true, false])
})

it('shows the former order when the new one is refused, and the page when the work cannot be read again', async () => {
  const work = await open('给潮水的信')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '二'
  await composer.send()
  const before = titles(work)
  server.next(`/api/v1/author/works/${work.core.workId}`, { status: 400, times: 2 })
  expect([await work.chapters.move(0, 1), titles(work)]).toEqual([false, before])
  expect([await work.chapters.move(0, 1), titles(work)]).toEqual([true, before.toReversed()])
  expect(work.core.failure.peek()).toBeNull()
})

it('gives a work the chosen chapters of a book once, also when its author has to press again', async () => {
  const work = await open('纸船客栈')
  const { books } = work
  chosen.file = new File(['第一章 信\n\n雨停了。\n\n第二章 船\n\n船也停了。\n\n第三章 灯\n\n灯亮了。'], 'book.txt')
  await vi.waitFor(() => expect(books.canPick.value).toBe(true))
  await inNoTime(books.pick)
  const [first, , third] = books.book.peek()!.chapters
  books.choose(first!.chapterDraftId, true)
  books.choose(third!.chapterDraftId, true)
  const path = `/api/v1/author/works/${work.core.workId}/chapter-batches`
  server.next(path, { drop: 'answer' })
  server.next(path, { status: 503, times: 'always' })
  await inNoTime(books.send)
  expect([books.pendingCount.value, books.canResume.value, books.error.peek()]).toEqual([2, true, expect.anything()])
  server.recover()
  await inNoTime(books.resume)
  expect([titles(work).length, books.pendingCount.value, books.canPick.value]).toEqual([5, 0, true])
})

it('lets the author choose another book when the server won’t have the chapters of this one', async () => {
  const work = await open('纸船客栈')
  const { books } = work
  chosen.file = new File(['第一章 信\n\n雨停了。'], 'book.txt')
  await vi.waitFor(() => expect(books.canPick.value).toBe(true))
  await books.pick()
  books.choose(books.book.peek()!.chapters[0]!.chapterDraftId, true)
  server.next(`/api/v1/author/works/${work.core.workId}/chapter-batches`, { status: 422, code: 'invalid_request' })
  await books.send()
  expect([books.error.peek(), books.canPick.value]).toEqual([expect.anything(), true])
})

it('changes a chapter that is out by a new wording, and knows it again when the answer is lost', async () => {
  const work = await open('纸船客栈')
  const { revisions, core } = work
  await revisions.open(core.chapters.peek()[1]!)
  await revisions.create()
  expect([revisions.selected.peek()?.status, revisions.canEdit.value, revisions.isChanged.value]).toEqual([
    'draft',
    true,
    false,
  ])
  revisions.title.value = '敲窗'
  await revisions.submit()
  expect([revisions.selected.peek()?.status, revisions.error.peek()]).toEqual(['draft', expect.anything()])
  server.next(`/api/v1/author/works/${core.workId}/chapters/`, { drop: 'answer' })
  await revisions.save()
  expect([revisions.error.peek(), revisions.isChanged.value]).toEqual([null, false])
  await revisions.submit()
  expect([revisions.error.peek(), titles(work)[1]]).toEqual([null, '敲窗'])
  await revisions.create()
  expect([revisions.selected.peek()?.status, revisions.title.peek()]).toEqual(['draft', '敲窗'])
})

it('shows the words of the newest wording under its name, also when they didn’t come at once', async () => {
  const { revisions, core } = await open('纸船客栈')
  await revisions.open(core.chapters.peek()[1]!)
  await revisions.create()
  revisions.body.value = '有人敲窗。'
  await revisions.save()
  revisions.title.value = '敲窗'
  const [draft, published] = ['draft', 'published'].map(
    (wanted) => revisions.revisions.peek().find(({ status }) => status === wanted)!,
  )
  await revisions.select(published!)
  server.next(`/api/v1/author/works/${core.workId}/chapters/`, { drop: 'request', times: 2 })
  await inNoTime(() => revisions.select(draft!))
  const { selected, title, body } = revisions
  expect([selected.peek()?.status, title.peek(), body.peek()]).toEqual(['draft', '敲窗', '有人敲窗。'])
})

it.each([
  ['and saves it', false],
  ['and comes back to it', true],
])('shows what another device has made of a chapter’s text to who changes only its title %s', async (_, hasLeft) => {
  let { revisions, core } = await open('纸船客栈')
  const chapter = core.chapters.peek()[1]!
  await revisions.open(chapter)
  await revisions.create()
  const { revisionId, revisionNo, title } = revisions.selected.peek()!
  const path = `author/works/${core.workId}/chapters/${chapter.chapterId}/revisions/${revisionId}`
  await elsewhere('PUT', path, { title, body: '有人敲窗。', expected_revision_no: revisionNo })
  revisions.title.value = '敲窗'
  if (hasLeft) {
    revisions = (await open('纸船客栈')).revisions
    await revisions.open(chapter)
    await revisions.select(revisions.revisions.peek().find((it) => it.revisionId === revisionId)!)
  } else await revisions.save()
  expect([revisions.error.peek(), revisions.body.peek()]).toEqual([expect.anything(), '有人敲窗。'])
  await revisions.save()
  expect(revisions.selected.peek()).toMatchObject({ title: '敲窗', body: '有人敲窗。' })
})

it.each([
  ['begun another wording', true],
  ['taken it back', false],
])('keeps what an author has typed where another device has %s meanwhile', async (_, hasBegun) => {
  const { revisions, core } = await open('纸船客栈')
  await revisions.open(core.chapters.peek()[1]!)
  await revisions.create()
  const { revisionId, revisionNo, title, body } = revisions.selected.peek()!
  const path = `author/works/${core.workId}/chapters/${revisions.chapter.peek()!.chapterId}/revisions`
  revisions.body.value = '有人敲窗。'
  await elsewhere('POST', `${path}/${revisionId}/withdraw`)
  if (hasBegun) await elsewhere('POST', path, { title, body, expected_revision_no: revisionNo })
  await revisions.save()
  if (!hasBegun) await revisions.create()
  const { selected } = revisions
  expect([selected.peek()?.revisionId === revisionId, revisions.body.peek()]).toEqual([false, '有人敲窗。'])
  await revisions.reload()
  await revisions.select(selected.peek()!)
  expect([selected.peek()?.status, revisions.body.peek()]).toEqual(['draft', '有人敲窗。'])
})

it('keeps what an author was changing from when they leave the app, which may end there', async () => {
  const { facts } = await open('纸船客栈')
  facts.title.value = '客栈'
  app.leave()
  expect((await open('纸船客栈')).facts.title.peek()).toBe('客栈')
})

it('keeps what an author was changing when they are signed out', async () => {
  const work = await open('纸船客栈')
  const { chapterId } = work.core.chapters.peek()[1]!
  await work.revisions.open(work.core.chapters.peek()[1]!)
  await work.revisions.create()
  work.revisions.body.value = '有人敲窗。'
  work.facts.summary.value = '河边有一家客栈。'
  const storage = find(localStorageService)
  storage.clearAuthToken()
  work.close()
  await signInTestReader(storage)

  const again = await open('纸船客栈')
  await vi.waitFor(() => expect(again.core.canEdit.value).toBe(true))
  expect([again.facts.summary.peek(), again.facts.canSave.value]).toEqual(['河边有一家客栈。', true])
  const { revisions } = again
  await revisions.open(again.core.chapters.peek().find((chapter) => chapter.chapterId === chapterId)!)
  await revisions.select(revisions.revisions.peek()[0]!)
  await revisions.select(revisions.revisions.peek()[0]!)
  expect([revisions.body.peek(), revisions.isChanged.value, revisions.error.peek()]).toEqual(['有人敲窗。', true, null])
  await revisions.save()
  expect([revisions.body.peek(), revisions.isChanged.value, revisions.error.peek()]).toEqual([
    '有人敲窗。',
    false,
    null,
  ])
})

it('offers typed chapters that the server has refused nowhere but where they were typed', async () => {
  const work = await open('纸船客栈')
  const composer = new ChapterComposer(work.core)
  composer.body.value = '雨停了。'
  composer.add()
  composer.body.value = '船也停了。'
  server.next(`/api/v1/author/works/${work.core.workId}/chapter-batches`, { status: 422 })
  expect([await inNoTime(composer.send), composer.chapters.peek().length]).toEqual([false, 2])
  const again = await open('纸船客栈')
  await again.books.begin()
  expect(again.books.book.peek()).toBeNull()
})

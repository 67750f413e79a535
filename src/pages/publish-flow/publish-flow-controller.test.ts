import { readFile } from 'node:fs/promises'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testEpub } from '../../../server/own-books/test-epub'
import { testReader } from '../../api/test-account'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { DraftPictures } from '../../common/authoring/draft-pictures'
import { draftStore } from '../../common/authoring/draft-store'
import { pendingSummaries } from '../../common/authoring/pending-part-store'
import { sendPendingSummaries } from '../../common/authoring/send-pending-summaries'
import { blankPage, inNoTime, signInTestReader, startTestDevice } from '../../common/test-device'
import { sha256Hex } from '../../core/digest'
import { jsonMap } from '../../core/json'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { Failure } from '../../platform/failure'
import { pickFile } from '../../platform/pick-file'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { PublishFlowController } from './publish-flow-controller'

vi.mock('../../platform/pick-file', async (original) => ({ ...(await original<object>()), pickFile: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const path = '/api/v1/author/publish'
let server: LocalServer

beforeEach(async () => {
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { '/create-center/creator-work-detail': blankPage }))
})

/** Those of earlier tests must not save into the next one. */
const opened: PublishFlowController[] = []
afterEach(() => {
  for (const flow of opened.splice(0)) flow.close()
})

const works = (title: string) =>
  server.state.manuscripts.of(server.state.accounts.byId(testReader.userId)!).filter(({ work }) => work.title === title)

async function open(draftId?: string) {
  const flow = new PublishFlowController(draftId)
  opened.push(flow)
  flow.markShown()
  await vi.waitFor(() => expect(flow.sorting.catalog.value).not.toBeNull(), { interval: 1 })
  await vi.waitFor(() => expect(flow.book.isLoading.value).toBe(false), { interval: 1 })
  return flow
}

/** On the last step, with all that a work needs. */
async function written(title = 'Harbour lights', body = 'It rained.') {
  const flow = await open()
  flow.chapter.title.value = title
  flow.chapter.body.value = body
  await flow.next()
  await flow.next()
  flow.sorting.toggleBookTag('form', 'novel')
  flow.sorting.toggleBookTag('content', 'adventure')
  flow.rights.isDeclared.value = true
  flow.facts.summary.value = 'About rain'
  await flow.next()
  expect([flow.step.value, flow.problem.value]).toEqual([3, null])
  return flow
}

it('counts the characters of a chapter as authors do', async () => {
  const { chapter } = await open()
  const countOf = (body: string) => {
    chapter.body.value = body
    return chapter.wordCount.value
  }
  expect(['雨 停了。\n👨‍👩‍👧 é', ''].map(countOf)).toEqual([6, 0])
})

const errorOf = ({ publishing: { error } }: PublishFlowController) =>
  error.value && VarnelInlineError.value(error.value)

it('says what is missing on each step, and publishes the work with its summary', async () => {
  const flow = await open()
  await flow.next()
  expect(flow.step.value).toBe(0)
  const ready = await written()
  expect(works('Harbour lights')).toEqual([])
  await ready.next()
  const [made] = works('Harbour lights')
  expect([errorOf(ready), ready.publishing.result.value?.isPublished, made!.standing]).toEqual([
    null,
    true,
    'published',
  ])
  expect([made!.work.summary, pendingSummaries.of(made!.work.id)]).toEqual(['About rain', null])
  expect(find(draftStore).all.value).toEqual([])
})

it('gives readers the cover that its author has chosen', async () => {
  const flow = await written()
  const cover = await readFile('server/library/pictures/noodles.webp')
  flow.facts.cover.value = new Blob([cover])
  server.next('/api/v1/author/work-assets/prepare', { drop: 'answer' })
  await inNoTime(flow.facts.sendCoverAgain)
  await flow.next()
  const { coverUrl } = await find(readerWorkApi).workDetail(works('Harbour lights')[0]!.work.id).ask()
  const shown = await server.fetch(new Request(coverUrl!))
  expect((await shown.arrayBuffer()).byteLength).toBe(cover.length)
})

it('proposes the name of the first chapter for the work, without its number', async () => {
  expect((await written('第一章 雨停之前')).facts.title.value).toBe('雨停之前')
})

it('gives a draft back as its author left it, and publishes it so', async () => {
  const flow = await written()
  flow.selectForm('single')
  flow.facts.title.value = 'A year by the sea'
  flow.facts.ageRating.value = 'teen'
  flow.facts.aiLevel.value = 'l2'
  flow.facts.language.value = 'fr'
  flow.price.sell('commercial')
  flow.price.priceBy('whole')
  flow.price.chapterPrice.value = '25'
  flow.price.wholePrice.value = '120'
  const { key: tag } = flow.sorting.catalog.value!.tags[1]!
  flow.sorting.togglePresetTag(tag)
  const { words, draft } = flow.core
  flow.close()
  expect(find(draftStore).find(draft.id)?.title).toBe('A year by the sea')
  const again = await open(draft.id)
  expect(JSON.parse(again.core.words)).toEqual(JSON.parse(words))
  await again.next()
  expect(server.log.find((request) => request.path === path)?.body).toMatchObject({
    title: 'A year by the sea',
    work_form: 'single',
    form_key: 'novel',
    content_keys: ['adventure'],
    community_tag_keys: [tag],
    source_locale: 'FR',
    rights: { type: 'author_owned', declaration_accepted: true },
    governance: { age_rating: 'r15', ai_creation_level: 'L2' },
    commercial: { type: 'paid', work_unlock_price_coins: 120 },
    first_chapter: { title: 'Harbour lights', source_markdown: 'It rained.' },
  })
})

it('publishes what somebody else has written with their name and for nothing, once that is confirmed', async () => {
  const flow = await written()
  const sent = () => server.log.find((request) => request.path === path)?.body
  flow.price.sell('commercial')
  flow.rights.originalAuthor.value = 'An older voice'
  flow.rights.reference.value = 'https://shelf.example/1'
  for (const source of ['licensed', 'reprint'] as const) {
    flow.rights.source.value = source
    await flow.next()
    expect([source, errorOf(flow), sent()]).toEqual([source, expect.stringMatching(/./), undefined])
  }
  flow.rights.isDeclared.value = false
  flow.rights.isReprintAccepted.value = true
  await flow.next()
  expect(sent()).toMatchObject({
    rights: { type: 'reprint', declaration_accepted: true },
    attribution: { original_author: 'An older voice', source_url: 'https://shelf.example/1' },
    commercial: { type: 'free' },
  })
})

it('has a request on the device before it leaves, should the app end at that moment', async () => {
  const flow = await written()
  const { api, draft } = flow.core
  const publish = api.publish.bind(api)
  let kept: unknown = null
  vi.spyOn(api, 'publish').mockImplementation((command, key) => {
    kept ??= find(draftStore).release(draft.id).pending
    return publish(command, key)
  })
  await flow.next()
  expect(kept).toMatchObject({ command: expect.stringContaining('Harbour lights') })
})

it('publishes once though the answer got lost and the next try was refused', async () => {
  const flow = await written()
  server.next(path, { drop: 'answer' })
  server.next(path, { status: 400, code: 'invalid_value' })
  await inNoTime(flow.next)
  expect([errorOf(flow), works('Harbour lights').length]).toEqual([expect.stringMatching(/./), 1])
  await flow.next()
  expect([errorOf(flow), works('Harbour lights').length]).toEqual([null, 1])
})

it('publishes once though the answer got lost and the app was closed', async () => {
  const flow = await written()
  flow.price.sell('commercial')
  flow.price.chapterPrice.value = '25'
  server.next(path, { drop: 'answer', times: 'always' })
  await inNoTime(flow.next)
  expect([errorOf(flow), works('Harbour lights').length]).toEqual([expect.stringMatching(/./), 1])
  server.recover()
  const { id } = flow.core.draft
  flow.close()
  // As earlier versions kept it.
  const store = find(draftStore)
  const { pending, ...release } = store.release(id)
  store.save(store.find(id)!, undefined, { ...release, pending: { ...jsonMap(pending), words: flow.core.words } })
  const again = await open(id)
  expect([again.step.value, again.facts.summary.value, again.price.chapterPrice.value]).toEqual([3, 'About rain', '25'])
  again.facts.summary.value = 'About lights'
  await again.next()
  expect([errorOf(again), works('Harbour lights').map(({ work }) => work.price)]).toEqual([null, [25]])
})

it('calls no work unpublished that readers can’t see yet', async () => {
  const flow = await written()
  server.next('/api/v1/reader/works/', { status: 404, times: 2 })
  await inNoTime(flow.next)
  expect([errorOf(flow), flow.publishing.result.value?.isPublished]).toEqual([null, true])
})

it('keeps the summary of a work that is looked at first', async () => {
  const flow = await written('Harbour lights', 'It rained. #pending')
  flow.facts.summary.value = 'About rain'
  await flow.next()
  expect(pendingSummaries.of(works('Harbour lights')[0]!.work.id)).toBe('About rain')
})

it('gives a work later the summary that is pending', async () => {
  const flow = await written()
  flow.facts.summary.value = ''
  await flow.next()
  const { id } = works('Harbour lights')[0]!.work
  pendingSummaries.save(id, 'About rain')
  await sendPendingSummaries()
  expect([works('Harbour lights')[0]!.work.summary, pendingSummaries.of(id)]).toEqual(['About rain', null])
})

it('takes a tag that the server has dropped since for no change of the request under way', async () => {
  const flow = await written()
  flow.sorting.presetTags.value = ['dropped']
  server.next(path, { drop: 'answer', times: 'always' })
  await inNoTime(flow.next)
  server.recover()
  const { id } = flow.core.draft
  flow.close()
  const again = await open(id)
  await again.next()
  expect([errorOf(again), works('Harbour lights').length]).toEqual([null, 1])
})

it('keeps what was written while its author tries a book file', async () => {
  const flow = await open()
  flow.chapter.title.value = 'Harbour lights'
  flow.chapter.body.value = 'It rained.'
  flow.core.save()
  flow.selectForm('book')
  flow.close()
  const again = await open(flow.core.draft.id)
  again.selectForm('serial')
  expect([again.chapter.title.value, again.chapter.body.value]).toEqual(['Harbour lights', 'It rained.'])
})

it('publishes no chapter without the picture that the device has lost, before its author knows', async () => {
  const flow = await written()
  const { id, userId } = flow.core.draft
  const draft = find(draftStore).find(id)!
  flow.close()
  find(draftStore).save({ ...draft, headerImage: 'header-1' }, userId)
  const again = await open(id)
  await again.next()
  expect([errorOf(again), works('Harbour lights')]).toEqual([expect.stringContaining('picture is gone'), []])
  await again.next()
  expect([errorOf(again), works('Harbour lights').length]).toEqual([null, 1])
})

it('never says that it has saved what a device doesn’t take that has just become full', async () => {
  const flow = await open()
  flow.chapter.body.value = 'It rained.'
  const show = vi.spyOn(VarnelToast, 'show')
  await flow.saveNow()
  vi.spyOn(find(localStorageService), 'recordSaved').mockRejectedValue(new Failure('full'))
  await flow.saveNow()
  const { draftUnkept } = textNow(VarnelCreateCenterPageText)
  expect(show.mock.calls).toEqual([[textNow(VarnelPublishFlowPageText).draftSaved], [draftUnkept]])
})

it('says while a chapter is written that the device is full, and publishes it once there is room', async () => {
  const recordSaved = vi.spyOn(find(localStorageService), 'recordSaved').mockRejectedValue(new Failure('full'))
  const flow = await written()
  expect([flow.core.draft.isKept.value, works('Harbour lights')]).toEqual([false, []])
  await flow.next()
  expect([errorOf(flow), works('Harbour lights')]).toEqual([expect.stringContaining('full'), []])
  recordSaved.mockRestore()
  await flow.next()
  expect([flow.core.draft.isKept.value, works('Harbour lights').length]).toEqual([true, 1])
})

it('sends only the picture again that the server refuses, also after a restart', async () => {
  const flow = await written()
  const { chapter, core } = flow
  for (const name of ['noodles', 'dunes']) {
    const picture = new Blob([await readFile(`server/library/pictures/${name}.webp`)])
    const digest = sha256Hex(new Uint8Array(await picture.arrayBuffer()))
    chapter.images.know(digest, picture)
    await chapter.keepIllustration(digest, picture)
    chapter.body.value += `\n\n![](varnel-epub:${digest})`
  }
  chapter.body.value = (await chapter.images.sendAgain(chapter.body.value, async () => true, chapter.keepIllustration))!
  flow.close()
  const { assets } = server.state.manuscripts
  const [lost, kept] = [...assets.keys()]
  assets.delete(lost!)
  server.next(path, { status: 422, code: 'author_chapter_image_not_reviewable' })
  const again = await open(core.draft.id)
  await again.next()
  expect([errorOf(again), works('Harbour lights').length]).toEqual([null, 1])
  expect([assets.size, assets.has(kept!)]).toEqual([2, true])
})

it('sends the picture above a chapter again that the server has lost', async () => {
  const flow = await written()
  const { images } = flow.chapter
  images.chooseHeader(new Blob([await readFile('server/library/pictures/noodles.webp')]))
  const { assets } = server.state.manuscripts
  assets.delete((await images.uploadHeader())!)
  server.next(path, { status: 422, code: 'author_chapter_image_not_reviewable' })
  await flow.next()
  expect([errorOf(flow), works('Harbour lights').length, assets.size]).toEqual([null, 1, 1])
})

it('leads to the work when another tab has published the draft meanwhile', async () => {
  const flow = await written()
  const shown = await open(flow.core.draft.id)
  await flow.next()
  await shown.core.draft.takeOver(shown.read)
  expect(navigator.top.peek()).toMatchObject({
    name: '/create-center/creator-work-detail',
    args: { workId: works('Harbour lights')[0]!.work.id },
  })
})

it('sends no other text while the first may have become a work', async () => {
  const flow = await written()
  server.next(path, { drop: 'answer', times: 'always' })
  await inNoTime(flow.next)
  server.recover()
  flow.facts.title.value = 'Another title'
  const ask = vi.spyOn(VarnelSheet, 'confirm').mockResolvedValue(true)
  server.next('/api/v1/author/works', { drop: 'request', times: 2 })
  await inNoTime(flow.next)
  expect([errorOf(flow), ask.mock.calls]).toEqual([expect.any(String), []])
  await flow.next()
  expect(errorOf(flow)).toContain('may have worked')
  expect([works('Harbour lights').length, works('Another title').length]).toEqual([1, 0])
})

it('sends nothing when it can’t be told which works there are', async () => {
  const flow = await written()
  server.next('/api/v1/author/works', { status: 500, times: 'always' })
  await flow.next()
  expect([errorOf(flow), server.log.some((request) => request.path === path)]).toEqual([expect.any(String), false])
})

/** A book file on the last step. */
async function imported(content: BlobPart, name = 'Lamps.txt') {
  const flow = await open()
  flow.selectForm('book')
  vi.mocked(pickFile).mockResolvedValueOnce(new File([content], name))
  await flow.book.pick()
  await flow.next()
  await flow.next()
  flow.sorting.toggleBookTag('form', 'novel')
  flow.sorting.toggleBookTag('content', 'adventure')
  flow.rights.isDeclared.value = true
  await flow.next()
  return flow
}

it('leaves a chapter that was written beside a book in a draft of its own', async () => {
  const flow = await imported('# Chapter one\n\nIt rained.')
  flow.chapter.title.value = 'Harbour lights'
  flow.chapter.body.value = 'Still to be told.'
  const digest = 'a'.repeat(64)
  await flow.core.draft.pictures.keepIllustration(digest, Uint8Array.of(1, 2, 3))
  await flow.next()
  expect(works('Lamps')).toHaveLength(1)
  const [left, ...others] = find(draftStore).all.value
  expect([left?.title, left?.body, others]).toEqual(['Harbour lights', 'Still to be told.', []])
  await vi.waitFor(async () => expect((await new DraftPictures(left!.id).read(`body-${digest}`))?.size).toBe(3))
})

it('makes a work of a book with pictures', async () => {
  const flow = await imported(new Uint8Array(testEpub()), 'lamps.epub')
  await flow.next()
  const chapters = works('The Lighthouse')[0]?.chapters.map(({ revisions }) => revisions().at(-1)!)
  expect([errorOf(flow), chapters?.map(({ title }) => title)]).toEqual([null, ['Of lamps', 'Of boats']])
  expect(chapters![0]!.body).toContain('![A lamp]')
})

it('finishes a book of one chapter whose answer got lost before the app was closed', async () => {
  const flow = await imported('# Chapter one\n\nIt rained.')
  server.next(path, { drop: 'answer', times: 'always' })
  await inNoTime(flow.next)
  server.recover()
  const { id } = flow.core.draft
  expect(find(draftStore).find(id)?.title).toBe('Lamps')
  flow.close()
  const again = await open(id)
  await again.next()
  expect([errorOf(again), again.publishing.result.value?.isPublished, works('Lamps').length]).toEqual([null, true, 1])
})

it.each([
  ['', 'done', 3],
  [' #pending', 'deferred', 1],
])('brings the chapters of a book after the first%s: %s', async (mark, state, there) => {
  const flow = await open()
  flow.selectForm('book')
  const text = ['one', 'two', 'three', 'four'].map((name) => `# Chapter ${name}\n\nIt rained${mark}.`).join('\n\n')
  vi.mocked(pickFile).mockResolvedValueOnce(new File([text], 'Lamps.txt'))
  await flow.book.pick()
  expect(flow.book.chapters.value).toHaveLength(4)
  flow.book.toggle(flow.book.chapters.value[1]!.chapterDraftId)
  await flow.next()
  await flow.next()
  flow.sorting.toggleBookTag('form', 'novel')
  flow.sorting.toggleBookTag('content', 'adventure')
  flow.rights.isDeclared.value = true
  await flow.next()
  await flow.next()
  const [made] = works('Lamps')
  expect([errorOf(flow), flow.publishing.parts.state.value, made?.chapters.length]).toEqual([null, state, there])
})

it("says why the server doesn't take the chapters of a book after the first", async () => {
  const flow = await imported('# Chapter one\n\nIt rained.\n\n# Chapter two\n\nStill.')
  const take = flow.publishing.parts.append
  flow.publishing.parts.append = (result) => {
    server.next(`/api/v1/author/works/${result.workId}/chapter-batches`, { status: 422, code: 'invalid_request' })
    return take(result)
  }
  await flow.next()
  expect([flow.publishing.parts.state.value, errorOf(flow)]).toEqual(['failed', expect.stringMatching(/./)])
  flow.publishing.parts.append = take
  await flow.next()
  expect([flow.publishing.parts.state.value, errorOf(flow)]).toEqual(['done', null])
})

import { beforeEach, describe, expect, it, vi } from 'vitest'
import { paragraphIdOf } from '../../server/library/chapter'
import { works } from '../../server/library/library'
import { createLocalServer, type LocalServer } from '../../server/local-server'
import { authApi } from '../api/auth/auth-api'
import { authorWorkApi } from '../api/publishing/author-work-api'
import { ReaderAnnotationScope } from '../api/reader/annotation-scope'
import type { ReaderHighlightCreateRequest } from '../api/reader/highlight'
import { SafetyTarget } from '../api/safety/safety-target'
import { testReader } from '../api/test-account'
import { collectionSubscriptionSession } from '../common/booklists/collection-subscription-session'
import { BookRateController } from '../common/comments/book-rate-controller'
import { ReaderChapterCommentStore } from '../common/comments/reader-chapter-comment-store'
import { essaySession } from '../common/essays/essay-session'
import { readerBookmarkSession } from '../common/marks/reader-bookmark-session'
import { readerHighlightSession } from '../common/marks/reader-highlight-session'
import { BooklistDetailArgs } from '../common/route-arguments/booklist-routes'
import { bookshelfSession } from '../common/shelf/bookshelf-session'
import { inNoTime, signInTestReader, startTestDevice } from '../common/test-device'
import { followSession } from '../common/users/follow-session'
import { VerificationCodeSender } from '../common/verification-code-sender'
import { workCommentCountSession } from '../common/works/work-comment-counts'
import { find } from '../core/registry'
import { PageController } from '../navigation/page-controller'
import { BooklistDetailController } from '../pages/booklist/booklist-detail-controller'
import { CreatorWorkController } from '../pages/create-center/work/work-controller'
import { EssayCommentSession } from '../pages/essays/essay-comment-session'
import { Dismissing } from '../pages/home/actions/dismissing'
import { SafetyController } from '../pages/safety/safety-controller'
import { CollectionManageController } from '../pages/shelf/collection-manage-controller'
import { ReaderExplainSession } from '../reader/session/explain/explain-session'

vi.spyOn(console, 'warn').mockImplementation(() => {})

type Trouble = 'unheard' | 'lost' | 'late' | 'refused'
let server: LocalServer
/** Befalls the next write. */
let trouble: Trouble | null = null

async function ask(request: Request): Promise<Response> {
  const isCounted = request.method !== 'GET' && !/\/(events|telemetry)\b/.test(request.url)
  const present = isCounted ? trouble : null
  if (present) trouble = null
  if (present === 'refused') return Response.json({ code: 'forbidden', message: 'No' }, { status: 403 })
  if (present === 'unheard') throw new TypeError('Failed to fetch')
  const answer = await server.fetch(request)
  if (present === 'late') await new Promise((resolve) => setTimeout(resolve, 800))
  if (present === 'lost') throw new TypeError('Failed to fetch')
  return answer
}

beforeEach(async () => {
  vi.stubGlobal('document', new EventTarget())
  trouble = null
  server = createLocalServer()
  await signInTestReader(await startTestDevice(ask))
})

/** Something that a reader does, and how much of it there is, as the screen says and as the server has it. */
interface Write {
  readonly act: () => Promise<unknown>
  readonly shown: () => number
  readonly truth: () => number
}

const work = works().find(({ access, chapters }) => access === 'free' && chapters().length > 1)!
const chapterId = work.chapters()[1]!.id
const paragraphId = paragraphIdOf(chapterId, 0)
const scope = ReaderAnnotationScope.work(work.id)
const reader = () => server.state.accounts.byId(testReader.userId)!
const page = () => new PageController()
const settled = (isBusy: () => boolean) => vi.waitFor(() => expect(isBusy()).toBe(false), { interval: 1 })

async function paragraph() {
  const place = { workId: work.id, chapterId, paragraphId, paragraphIndex: 0, paragraphBody: '', sourceVersion: 1 }
  const session = new ReaderChapterCommentStore(page()).ofParagraph({ ...place, knownCount: 0 })
  await settled(() => session.comments.isLoading.value || session.submissions.isLoading.value)
  return session
}

const own = (kind: 'paragraph_comment' | 'work_comment' | 'essay_comment' | 'collection_discussion_post') =>
  server.state.posts.of(kind).filter(({ userId }) => userId === testReader.userId).length

async function ownBooklist() {
  const lists = server.state.booklists()
  const mine = lists.find(({ ownerId }) => ownerId === testReader.userId)!
  server.state.setBooklists(lists.map((list) => (list === mine ? { ...mine, discussion: 'open' } : list)))
  const { id } = mine
  const controller = new BooklistDetailController(new BooklistDetailArgs(id))
  await settled(() => controller.core.detail.value === null)
  await settled(() => controller.discussion.comments.isLoading.value)
  return controller
}

const highlight = (clientId: string): ReaderHighlightCreateRequest =>
  ({
    ...{ clientId, workId: work.id, chapterId, paragraphId, personalBookId: '', personalUnitId: '' },
    ...{ paragraphIndex: 0, selectionStartOffset: 0, selectionEndOffset: 2, selectedText: 'It', sourceLocale: 'en' },
    ...{ groupId: null, textPrefix: '', textSuffix: '', paragraphContentHash: null, projectionId: null },
    ...{ sourceVersion: null, retranslationVariantId: null },
  }) satisfies ReaderHighlightCreateRequest

/** What makes something new: two taps make one. */
const making: Readonly<Record<string, () => Promise<Write>>> = {
  'a comment': async () => {
    const session = await paragraph()
    const shown = () => session.comments.items.value.length
    return { act: () => session.submit('+1'), shown, truth: () => own('paragraph_comment') }
  },
  'a reply': async () => {
    const session = await paragraph()
    await session.submit('First')
    const replies = session.openReplies(session.comments.items.value[0]!)
    await settled(() => replies.comments.isLoading.value)
    const shown = () => replies.comments.items.value.length
    return { act: () => replies.submit('+1'), shown, truth: () => own('paragraph_comment') }
  },
  'a review': async () => {
    const isReviewed = (id: string) =>
      server.state.posts.of('work_comment').some(({ place, userId }) => place === id && userId === testReader.userId)
    const { id } = works().find((it) => it.access === 'free' && !isReviewed(it.id))!
    const controller = new BookRateController(id)
    controller.text.value = 'Read it'
    controller.onWritten()
    await settled(() => !controller.canPublish.value)
    const shown = () => find(workCommentCountSession).countFor(id, 0)
    return { act: controller.publish, shown, truth: () => own('work_comment') }
  },
  'a thread': async () => {
    const { discussion } = await ownBooklist()
    const shown = () => discussion.comments.items.value.length
    return { act: () => discussion.post('Title', 'Text'), shown, truth: () => own('collection_discussion_post') }
  },
  'a notice': async () => {
    const { notices, core } = await ownBooklist()
    const writing = notices.writing(null)
    const shown = () => notices.list.value.items.length
    return {
      act: () => writing.run({ title: 'News', body: 'Rain' }),
      shown,
      truth: () => booklist(core.collectionId).notices.length,
    }
  },
  'a group': async () => {
    const { tags, core } = await ownBooklist()
    const writing = tags.writing(null)
    const shown = () => tags.all.value.items.length
    return {
      act: () => writing.run({ name: 'Short', workIds: [] }),
      shown,
      truth: () => booklist(core.collectionId).groups.length,
    }
  },
  'a booklist': async () => {
    const controller = new CollectionManageController()
    controller.title.value = 'For the train'
    let isSaved = 0
    const act = async () => {
      if (await controller.save()) isSaved = 1
    }
    return { act, shown: () => isSaved, truth: () => server.state.booklists().length }
  },
  'a highlight': async () => {
    const session = find(readerHighlightSession)
    await session.feed.ensure(scope)
    const request = highlight(crypto.randomUUID())
    const shown = () => session.of(scope)?.length ?? 0
    const truth = () =>
      server.state.highlights.of(reader()).filter((it) => it.work_id === work.id && it.status === 'active').length
    return { act: () => session.create([request]), shown, truth }
  },
  'a comment on an essay': async () => {
    const essay = server.state.essays()[0]!
    const session = new EssayCommentSession(page(), essay.id)
    await session.load()
    const act = () => {
      session.draft.value = '+1'
      return session.submit()
    }
    return { act, shown: () => session.comments.items.value.length, truth: () => own('essay_comment') }
  },
  'a report': async () => {
    const controller = new SafetyController(new SafetyTarget('work_comment', 'comment-1', 'author-1'))
    await controller.loadRecords()
    controller.reason.value = 'spam'
    return {
      act: controller.submit,
      shown: () => controller.reports.value.length,
      truth: () => server.state.reports.of(reader()).length,
    }
  },
}

/** What is on or off: two taps may end either way, but the screen says which. */
const switching: Readonly<Record<string, () => Promise<Write>>> = {
  'a like': async () => {
    const session = await paragraph()
    await session.submit('First')
    const { commentId } = session.comments.items.value[0]!
    const post = () => server.state.posts.byId(commentId)!
    const shown = () => Number(session.byId(commentId)!.liked)
    return {
      act: () => session.like(commentId),
      shown,
      truth: () => Number(server.state.posts.isLikedBy(reader(), post())),
    }
  },
  'a like in a discussion, which the server flips': async () => {
    const { discussion } = await ownBooklist()
    await discussion.post('', 'First')
    const { id } = discussion.comments.items.value[0]!
    const shown = () => Number(discussion.byId(id)!.liked)
    const truth = () => Number(server.state.posts.isLikedBy(reader(), server.state.posts.byId(id)!))
    return { act: () => discussion.like(id), shown, truth }
  },
  'a saved work': async () => {
    const shelf = find(bookshelfSession)
    await shelf.ensureLoaded()
    const shown = () => Number(shelf.isInBookshelf(work.id))
    return {
      act: () => shelf.toggle(work.id),
      shown,
      truth: () => Number(server.state.shelves.of(reader()).includes(work.id)),
    }
  },
  'somebody followed': async () => {
    const follows = find(followSession)
    const userId = '7f41b9f6-699b-5ae6-87c5-971a8cc615ca'
    const shown = () => Number(follows.isFollowing(userId, false))
    return {
      act: () => follows.toggle(userId, false),
      shown,
      truth: () => Number(server.state.follows.of(reader()).includes(userId)),
    }
  },
  'a subscription': async () => {
    const subscriptions = find(collectionSubscriptionSession)
    const subscribed = server.state.subscriptions.of(reader())
    const { id: collectionId } = server.state
      .booklists()
      .find((it) => it.visibility === 'public' && !subscribed.includes(it.id) && it.ownerId !== testReader.userId)!
    const collection = { collectionId, subscribed: false }
    const shown = () => Number(subscriptions.isSubscribed(collection))
    const truth = () => Number(server.state.subscriptions.of(reader()).includes(collectionId))
    return { act: () => subscriptions.toggle(collection), shown, truth }
  },
  'a liked essay': async () => {
    const essays = find(essaySession)
    const { id } = server.state.essays()[0]!
    const known = { isOn: false, count: 0 }
    const shown = () => Number(essays.like(id, known).isOn)
    return {
      act: () => essays.toggleLike(id, known),
      shown,
      truth: () => Number(server.state.likedEssays.of(reader()).includes(id)),
    }
  },
  'a bookmark': async () => {
    const session = find(readerBookmarkSession)
    await session.ensure(scope)
    const act = () =>
      session.change({ workId: work.id, chapterId, locale: 'en', position: null, existing: null }).catch(() => {})
    return {
      act,
      shown: () => session.within(scope, chapterId).length,
      truth: () => server.state.bookmarks.of(reader()).length,
    }
  },
  'a public booklist': async () => {
    const { core, management } = await ownBooklist()
    const isPublic = () => core.detail.value?.visibility === 'public'
    const wanted = !isPublic()
    const truth = () => Number((booklist(core.collectionId).visibility === 'public') === wanted)
    return { act: () => management.setPublic(wanted), shown: () => Number(isPublic() === wanted), truth }
  },
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** What has a key or says how things shall stand: it goes out again by itself, also when the server never heard of it. */
const insisting: Readonly<Record<string, () => Promise<Write>>> = {
  'an explanation': async () => {
    const session = new ReaderExplainSession()
    const words = { paragraphs: [{ paragraphIndex: 0, contentHash: '' }], startOffset: 0, endOffset: 2 }
    const place = { workId: work.id, chapterId, locale: 'en', mode: 'source' } as const
    const act = async () => {
      session.open({ ...place, ...words, selectedText: 'It' })
      await pause(20_000)
    }
    const shown = () => Number(session.shown.value?.phase === 'ready')
    return { act, shown, truth: () => server.state.explanations.size }
  },
  'a code by e-mail': async () => {
    const address = 'new@varnel.example'
    const sender = new VerificationCodeSender(() => address)
    const ask = () => find(authApi).requestVerificationCode(address, 'en', 'register')
    const act = () => sender.send(ask).catch(() => {})
    return { act, shown: () => Number(sender.retrySeconds.value > 0), truth: () => server.state.codes.sent.length }
  },
  'a hidden work': async () => {
    let isHidden = false
    const hide = () => {
      isHidden = true
      return () => {
        isHidden = false
      }
    }
    const { dismiss } = new Dismissing(page(), [{ hide }])
    const act = async () => {
      dismiss({ kind: 'work', id: work.id, key: work.id })
      await pause(20_000)
    }
    const truth = () => Number(server.state.tastes.of(reader()).dismissedWorks.includes(work.id))
    return { act, shown: () => Number(isHidden), truth }
  },
  'a work that its author takes back': async () => {
    const { workId } = (await find(authorWorkApi).list().ask()).find(({ isPublished }) => isPublished)!
    const { core, standing } = new CreatorWorkController(workId)
    await settled(() => core.detail.value === null)
    const shown = () => Number(core.work.value?.publicationStatus === 'archived')
    const truth = () => Number(server.state.manuscripts.required(reader(), workId).standing === 'archived')
    return { act: standing.archive, shown, truth }
  },
}

const booklist = (id: string) => server.state.booklists().find((list) => list.id === id)!

/** What the reader's act has changed, on the screen and on the server. */
async function changes({ act, shown, truth }: Write, taps = 1): Promise<readonly [number, number]> {
  const before = [shown(), truth()] as const
  await inNoTime(() => Promise.all(Array.from({ length: taps }, act)))
  await vi.waitFor(() => expect(shown() - before[0]).toBe(truth() - before[1]), { timeout: 500 }).catch(() => {})
  return [shown() - before[0], truth() - before[1]]
}

describe.each(Object.entries({ ...making, ...switching, ...insisting }))('%s', (name, begin) => {
  it.each<[Trouble, 0 | 1]>([
    ['lost', 1],
    ['late', 1],
    ['refused', 0],
  ])('whose answer is %s counts %i times', async (kind, times) => {
    const write = await begin()
    trouble = kind
    expect(await changes(write)).toEqual([times, times])
  })

  it('is the same on the screen and on the server after two quick taps', async () => {
    const [onScreen, onServer] = await changes(await begin(), 2)
    expect(onScreen).toBe(onServer)
    if (name in making) expect(onServer).toBe(1)
  })
})

it.each(Object.entries(insisting))('%s counts once when its first request is lost', async (_name, begin) => {
  const write = await begin()
  trouble = 'unheard'
  expect(await changes(write)).toEqual([1, 1])
})

import type { ReadonlySignal } from '@preact/signals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { paragraphIdOf } from '../../../server/library/chapter'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { ReaderParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import { newReaderId, signedInHttp } from '../../api/test-account'
import { ReaderWorkApi } from '../../api/works/reader-work-api'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import type { PagedList } from '../lists/paged-list'
import { signInTestReader, startTestDevice } from '../test-device'
import { workCommentCountSession } from '../works/work-comment-counts'
import { ReaderChapterCommentStore } from './reader-chapter-comment-store'
import type { ReaderParagraphCommentSession } from './reader-paragraph-comment-session'
import { ReaderWorkReviewSession } from './reader-work-review-session'

const work = works().find(({ access, chapters }) => access === 'free' && chapters().length > 1)!
const chapterId = work.chapters()[1]!.id
const paragraphId = paragraphIdOf(chapterId, 0)
const paragraphPath = '/api/v1/reader/paragraph-comments'

let server: LocalServer
let storage: LocalStorageService
let page: PageController
let store: ReaderChapterCommentStore
/** Another reader, at a device of their own. */
let others: ReaderParagraphCommentApi
const forgotten = vi.fn()
const stale = vi.fn()

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  forgotten.mockClear()
  stale.mockClear()
  server = createLocalServer()
  const { posts } = server.state
  for (const kind of ['paragraph_comment', 'chapter_comment', 'work_comment'] as const) {
    for (const post of posts.of(kind).filter(({ place }) => place === chapterId || place === work.id))
      posts.remove(post)
  }
  storage = await startTestDevice(server.fetch)
  await signInTestReader(storage)
  others = new ReaderParagraphCommentApi(signedInHttp(server, newReaderId))
  page = new PageController()
  store = new ReaderChapterCommentStore(page, { onForgetChapter: forgotten, onChapterStale: stale })
})

const place = { workId: work.id, chapterId, paragraphId, paragraphIndex: 0, paragraphBody: 'Rain.', sourceVersion: 1 }
const anchor = { anchorStartOffset: 0, anchorEndOffset: 0 }
const othersSay = (body: string) => others.createComment({ ...place, ...anchor }, body)

interface SomeComments {
  readonly comments: Pick<PagedList<unknown>, 'isLoading' | 'isRefreshing'> & {
    readonly items: ReadonlySignal<readonly { readonly body: string }[]>
  }
}

const loaded = (session: SomeComments) =>
  vi.waitFor(
    () => expect([session.comments.isLoading.value, session.comments.isRefreshing.value]).toEqual([false, false]),
    {
      interval: 1,
    },
  )

async function openParagraph(knownCount = 0) {
  const session = store.ofParagraph({ ...place, knownCount })
  await loaded(session)
  return session
}

const bodies = ({ comments }: SomeComments) => comments.items.value.map(({ body }) => body)
const held = ({ ownSubmissions }: Pick<ReaderParagraphCommentSession, 'ownSubmissions'>) =>
  ownSubmissions.value.map(({ body, state, isEdit }) => [body, state, isEdit])

describe('a paragraph', () => {
  it.each([
    ['+1', '+1', 'published'],
    ['held back', 'One #pending', 'pending'],
  ])('has a text once whose answer was lost: %s', async (_what, body, state) => {
    const session = await openParagraph()
    const all = () => [...bodies(session), ...held(session).map(([text]) => text)]
    await session.submit(body)
    server.next(paragraphPath, { drop: 'answer' })
    expect([await session.submit(body), all()]).toEqual([state, [body, body]])
    server.next(paragraphPath, { drop: 'request' })
    session.draft.value = body
    expect([await session.submit(), session.draft.value, all().length]).toEqual([null, body, 2])
    expect(await session.submit()).toBe(state)
    expect([session.draft.value, all().length]).toEqual(['', 3])
  })

  it('looks first after a restart whether the text has arrived, and still has it if not', async () => {
    const session = await openParagraph()
    session.draft.value = 'Half way'
    server.next('/api/v1/reader', { drop: 'answer', times: 'always' })
    expect(await session.submit()).toBeNull()
    server.recover()
    page.close()
    page = new PageController()
    store = new ReaderChapterCommentStore(page)
    const again = await openParagraph()
    expect(again.draft.value).toBe('Half way')
    expect([await again.submit(), bodies(again), again.draft.value]).toEqual(['published', ['Half way'], ''])
  })

  it('shows the earlier text that has arrived after all', async () => {
    const session = await openParagraph()
    server.next('/api/v1/reader', { drop: 'answer', times: 'always' })
    await session.submit('Rain')
    server.recover()
    expect(await session.submit('More rain')).toBeNull()
    await vi.waitFor(() => expect(bodies(session)).toEqual(['Rain']))
  })

  it('takes a new text although the comment is gone that a lost one answered', async () => {
    const { commentId } = await othersSay('Soon gone')
    const session = await openParagraph(1)
    session.startReply(session.byId(commentId)!)
    server.next(paragraphPath, { drop: 'request' })
    expect(await session.submit('So it is')).toBeNull()
    await others.deleteParagraphComment(commentId)
    session.cancelReply()
    expect(await session.submit('Rain')).toBe('published')
  })

  it('takes a slow answer for no other comment than a newer list has brought, changed or not', async () => {
    const session = await openParagraph()
    for (const body of ['Stays', 'Goes']) {
      server.next(paragraphPath, { delayMs: 100 })
      const sent = session.submit(body)
      await vi.waitFor(() => expect(server.state.posts.of('paragraph_comment').at(-1)?.body).toBe(body))
      session.load()
      await loaded(session)
      if (body === 'Goes') await session.remove(session.comments.items.value[0]!.commentId)
      await sent
      expect([bodies(session), session.commentCount.value]).toEqual([['Stays'], 1])
    }
  })

  it('shows a comment to everybody at once, and counts it', async () => {
    const session = await openParagraph()
    expect(await session.submit('  How quiet it is \n')).toBe('published')
    expect([bodies(session), session.commentCount.value, store.countOf(paragraphId, 0)]).toEqual([
      ['How quiet it is'],
      1,
      1,
    ])
    expect(forgotten).toHaveBeenCalledWith(chapterId)
    expect(await others.paragraphComments(work.id, chapterId, 'hot', paragraphId).ask()).toHaveLength(1)
    expect(await session.remove(session.comments.items.value[0]!.commentId)).toBe(true)
    expect([bodies(session), session.commentCount.value]).toEqual([[], 0])
  })

  it.each([
    ['#pending', 'pending'],
    ['#rejected', 'rejected'],
  ])('keeps a text with %s for its writer', async (text, state) => {
    const session = await openParagraph()
    expect(await session.submit(text)).toBe(state)
    expect([bodies(session), held(session), session.commentCount.value]).toEqual([[], [[text, state, false]], 0])
    await session.submissions.refresh()
    expect(held(session)).toEqual([[text, state, false]])
    const { id } = session.ownSubmissions.value[0]!
    expect(await session.edit(id, 'Now it is fine')).toBe('published')
    await loaded(session)
    expect([bodies(session), held(session), session.commentCount.value]).toEqual([['Now it is fine'], [], 1])
  })

  it('shows a text among the others once it was let through', async () => {
    const session = await openParagraph()
    await session.submit('Said long ago #pending')
    const { posts } = server.state
    posts.edit(posts.byId(session.ownSubmissions.value[0]!.id)!, 'Said long ago')
    await openParagraph()
    await vi.waitFor(() => expect([bodies(session), held(session)]).toEqual([['Said long ago'], []]))
  })

  it('shows the old words while new ones wait to be checked; deleting those takes the comment away', async () => {
    const session = await openParagraph()
    await session.submit('First')
    const { commentId } = session.comments.items.value[0]!
    expect(await session.edit(commentId, 'Second #pending')).toBe('pending')
    expect([bodies(session), held(session)]).toEqual([['First'], [['Second #pending', 'pending', true]]])
    await session.remove(commentId)
    expect([bodies(session), held(session), session.commentCount.value]).toEqual([[], [], 0])
  })

  it('keeps what was written while an older list was on its way', async () => {
    const session = await openParagraph()
    server.next('/api/v1/reader/works', { delayMs: 60 })
    server.next('/api/v1/reader/comment-submissions', { delayMs: 60 })
    const loads = [session.comments.refresh(), session.submissions.refresh()]
    // The server answers as of now, but only later.
    await new Promise((resolve) => setTimeout(resolve, 20))
    await Promise.all([session.submit('Said meanwhile'), loads])
    await session.submit('#pending')
    await Promise.all(loads)
    expect([bodies(session), held(session)]).toEqual([['Said meanwhile'], [['#pending', 'pending', false]]])
  })

  it('clears the draft that was sent, not what is being written by then', async () => {
    const session = await openParagraph()
    session.draft.value = 'First'
    const sending = session.submit()
    session.draft.value = 'Second'
    await sending
    expect(session.draft.value).toBe('Second')
    await session.submit()
    expect([session.draft.value, bodies(session)]).toEqual(['', ['Second', 'First']])
  })

  it.each([
    ['more comments than the text knew of', 0, 2, 2, 1],
    ['a few more', 1, 2, 2, 0],
    ['fewer, since some are not for this reader', 5, 2, 5, 0],
    ['none at all', 3, 0, 0, 1],
  ])('finds %s', async (_what, known, there, shown, forgets) => {
    for (let count = 0; count < there; count++) await othersSay(`${count}`)
    const session = await openParagraph(known)
    expect([session.commentCount.value, forgotten.mock.calls.length]).toEqual([shown, forgets])
  })

  it('goes back to the former order when the other can’t be had', async () => {
    const session = await openParagraph()
    server.next('/api/v1/reader/works', { status: 500, times: 'always' })
    await session.selectSort('latest')
    expect(session.sort.value).toBe('hot')
    server.recover()
    await session.selectSort('latest')
    expect(session.sort.value).toBe('latest')
  })

  it('tells that the text is old when somebody commented on a newer one, or the server says so', async () => {
    const session = await openParagraph()
    const refusal = { status: 409, params: {} } as const
    server.next(paragraphPath, { ...refusal, code: 'chapter_source_updating' })
    expect(await session.submit('Too early')).toBeNull()
    expect([session.notice.value?.text, stale.mock.calls]).toEqual([
      'We’re having trouble right now. Try again later.',
      [],
    ])
    server.next(paragraphPath, { ...refusal, code: 'invalid_anchor_offset' })
    expect(await session.submit('Beside it')).toBeNull()
    expect(stale).toHaveBeenCalledWith(chapterId)
    store.ofParagraph({ ...place, paragraphId: 'another', knownCount: 0 })
    await othersSay('On version 1')
    stale.mockClear()
    await loaded(store.ofParagraph({ ...place, sourceVersion: 0, knownCount: 0 }))
    expect(stale).toHaveBeenCalledTimes(1)
  })

  it('says why the server refuses a text, and keeps it', async () => {
    const session = await openParagraph()
    session.draft.value = 'Rain. '.repeat(2000).trim()
    expect(await session.submit()).toBeNull()
    expect(session.notice.value?.text).toBe('This is too long. Shorten it a little.')
    expect(session.draft.value).toHaveLength(11_999)
  })

  it('still has the words that were refused with an old text once the new one is there', async () => {
    const session = await openParagraph()
    session.draft.value = 'Beside it'
    server.next(paragraphPath, { status: 409, code: 'chapter_source_changed' })
    await session.submit()
    const renewed = store.ofParagraph({ ...place, sourceVersion: 2, knownCount: 0 })
    await renewed.submit()
    expect([bodies(renewed), renewed.draft.value]).toEqual([['Beside it'], ''])
    expect(store.ofParagraph({ ...place, paragraphId: 'another', knownCount: 0 }).draft.value).toBe('')
  })
})

describe('a like', () => {
  it('shows at once, is sent once however often it is tapped, and goes back when it fails', async () => {
    await othersSay('Like me')
    const session = await openParagraph()
    const { commentId } = session.comments.items.value[0]!
    const liked = () => session.comments.items.value.map((comment) => [comment.liked, comment.likeCount])[0]
    const taps = [session.like(commentId), session.like(commentId)]
    expect(liked()).toEqual([true, 1])
    await Promise.all(taps)
    expect(server.log.filter(({ path }) => path.endsWith('/like'))).toHaveLength(1)
    server.next(paragraphPath, { status: 403 })
    await session.like(commentId)
    expect([liked(), session.notice.value?.commentId]).toEqual([[true, 1], commentId])
  })

  it('of one reader is none of the next', async () => {
    await othersSay('Like me')
    const session = await openParagraph()
    server.next(paragraphPath, { delayMs: 40 })
    const like = session.like(session.comments.items.value[0]!.commentId)
    storage.clearAuthToken()
    await like
    await loaded(session)
    expect(session.comments.items.value[0]!.liked).toBe(false)
  })
})

const deadlock = { status: 409, code: 'conflict', params: { reason: 'deadlock' } } as const

describe('replies', () => {
  async function openThread() {
    await othersSay('What do you think?')
    const session = await openParagraph(1)
    const replies = session.openReplies(session.comments.items.value[0]!)
    await loaded(replies)
    return { session, replies, count: () => session.comments.items.value[0]?.replyCount }
  }

  it('stand in their order, and are counted in the list of comments', async () => {
    const { session, replies, count } = await openThread()
    await replies.submit('First')
    replies.startReply(replies.comments.items.value[0]!)
    await replies.submit('Second')
    expect(replies.replyTarget.value).toBeNull()
    expect([bodies(replies), count(), replies.replyCount.value]).toEqual([['First', 'Second'], 2, 2])
    await replies.comments.refresh()
    expect(replies.comments.items.value[1]!.replyToDisplayName).toBe('林晚')
    await replies.submit('#pending')
    expect([held(replies), held(session), count()]).toEqual([[['#pending', 'pending', false]], [], 2])
    expect(session.pendingRepliesTo(replies.id)).toBe(1)
    await replies.remove(replies.comments.items.value[0]!.replyId)
    expect(count()).toBe(1)
  })

  it('are one fewer when the waiting change of a published one is deleted', async () => {
    const { replies, count } = await openThread()
    await replies.submit('Seen by all')
    await replies.edit(replies.comments.items.value[0]!.replyId, 'Better #pending')
    expect([bodies(replies), count()]).toEqual([['Seen by all'], 1])
    await replies.remove(replies.ownSubmissions.value[0]!.id)
    expect([bodies(replies), held(replies), count()]).toEqual([[], [], 0])
  })

  it('arrive although the first comment was changed or the thread was left meanwhile', async () => {
    const session = await openParagraph()
    await session.submit('Mine')
    const replies = session.openReplies(session.comments.items.value[0]!)
    await loaded(replies)
    server.next(paragraphPath, { delayMs: 50 })
    const sending = replies.submit('Still on its way')
    await session.edit(replies.id, 'Mine, but better')
    session.closeReplies()
    expect(await sending).toBe('published')
    expect([replies.first.value.body, session.comments.items.value[0]!.replyCount]).toEqual(['Mine, but better', 1])
    const again = session.openReplies(session.comments.items.value[0]!)
    expect(bodies(again)).toEqual(['Still on its way'])
  })

  it('tell that the one is gone that they answer, and keep their words for the next try', async () => {
    const { replies } = await openThread()
    await replies.submit('Soon gone')
    const [gone] = replies.comments.items.value
    replies.startReply(gone!)
    await replies.source.remove(gone!.replyId)
    replies.draft.value = 'So it is'
    expect(await replies.submit()).toBeNull()
    expect([replies.notice.value?.text, replies.replyTarget.value, replies.draft.value]).toEqual([
      'The comment you were answering is gone',
      null,
      'So it is',
    ])
    expect([await replies.submit(), bodies(replies)]).toEqual(['published', ['So it is']])
  })

  it('remember whom the reader was about to answer only if they had begun to write', async () => {
    const { session, replies } = await openThread()
    await replies.submit('First')
    const comeBack = () => {
      session.closeReplies()
      session.openReplies(session.comments.items.value[0]!)
      return replies.replyTarget.value?.body
    }
    replies.startReply(replies.comments.items.value[0]!)
    replies.draft.value = 'And then'
    expect(comeBack()).toBe('First')
    replies.draft.value = ''
    expect(comeBack()).toBeUndefined()
  })

  it('close with the comment that they answer', async () => {
    const session = await openParagraph()
    await session.submit('Mine')
    const { id } = session.openReplies(session.comments.items.value[0]!)
    await session.remove(id)
    expect(session.replies.value).toBeNull()
  })

  it('are sent again after a deadlock from the list, never from the thread', async () => {
    const { session, replies, count } = await openThread()
    server.next(paragraphPath, deadlock)
    expect(await replies.submit('From the thread')).toBeNull()
    expect(replies.notice.value).toEqual({ commentId: null, text: 'This exists already' })
    session.startReply(session.comments.items.value[0]!)
    server.next(paragraphPath, deadlock)
    expect(await session.submit('From the list')).toBe('published')
    expect(count()).toBe(1)
  })
})

it('keeps a chapter’s comments apart from its paragraphs’, and counts them for the work', async () => {
  const session = store.of({ chapterId, workId: work.id, sourceVersion: 1 })
  await loaded(session)
  await othersSay('On a paragraph')
  await session.submit('On the chapter')
  expect(store.of({ chapterId, workId: work.id, sourceVersion: 1 })).toBe(session)
  expect([bodies(session), find(workCommentCountSession).countFor(work.id, 3)]).toEqual([['On the chapter'], 4])
  await session.comments.refresh()
  expect(bodies(session)).toEqual(['On the chapter'])
})

it('gives a guest an invitation instead of sending anything', async () => {
  await othersSay('Like me')
  storage.clearAuthToken()
  const session = await openParagraph()
  const before = server.log.length
  await session.like(session.comments.items.value[0]!.commentId)
  expect([await session.submit('Hello'), server.log.length]).toEqual([null, before])
})

describe('reviews', () => {
  it('agree on every page that shows them', async () => {
    const elsewhere = new ReaderWorkApi(signedInHttp(server, newReaderId))
    await elsewhere.createReview(work.id, 'A book to keep')
    const [here, there] = [new ReaderWorkReviewSession(page, work.id), new ReaderWorkReviewSession(page, work.id)]
    await Promise.all([loaded(here), loaded(there)])
    server.next('/api/v1/reader/works', { status: 409, code: 'conflict' })
    await here.like(here.comments.items.value[0]!.reviewId)
    expect([there.comments.items.value[0]!.liked, here.notice.value?.text]).toEqual([false, 'This exists already'])
    await here.like(here.comments.items.value[0]!.reviewId)
    expect(there.comments.items.value[0]).toMatchObject({ liked: true, likeCount: 1 })
    const replies = here.openReplies(here.comments.items.value[0]!)
    await loaded(replies)
    await replies.submit('So it is')
    expect(there.comments.items.value[0]!.replyCount).toBe(1)
  })

  it('are counted without the reader’s own once that is deleted', async () => {
    await new ReaderWorkApi(signedInHttp(server)).createReview(work.id, 'Mine')
    const session = new ReaderWorkReviewSession(page, work.id)
    await loaded(session)
    expect([session.reviewCount.value, session.isOwn(session.myReview.value!)]).toEqual([1, true])
    await session.remove(session.myReview.value!.reviewId)
    expect([session.reviewCount.value, session.myReview.value]).toEqual([0, null])
    expect(find(workCommentCountSession).countFor(work.id, 1)).toBe(0)
  })
})

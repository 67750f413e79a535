import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { recentlyViewed } from '../../core/storage/recently-viewed'
import { navigator } from '../../navigation/navigator'
import { HttpUtil } from '../../net/http-util'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BooklistDetailController } from './booklist-detail-controller'
import type { DiscussionPostController } from './discussion-post-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const collections = '/api/v1/reader/collections'
let server: LocalServer
let storage: LocalStorageService

const pages = {
  '/booklist-detail': () => import('./booklist-detail-page'),
  '/discussion-detail': () => import('./discussion-post-page'),
  '/user-home': blankPage,
}

beforeEach(async () => {
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, pages)
})

const listNamed = (title: string) => server.state.booklists().find((list) => list.title === title)!
const rain = () => listNamed('下雨天读的书')
const open = (collectionId: string, place = {}) =>
  openTestPage<BooklistDetailController>('/booklist-detail', new BooklistDetailArgs(collectionId, place))
const openPost = (collectionId: string, place: object) =>
  openTestPage<DiscussionPostController>('/discussion-detail', new BooklistDetailArgs(collectionId, place))

const threadInFront = () =>
  vi.waitFor(() => {
    const { controller } = navigator.topPage.peek()!
    expect((controller as DiscussionPostController | null)?.thread.value).toBeTruthy()
    return controller as DiscussionPostController
  })

/** Waits for the sheet that asks, and agrees. */
async function agree() {
  await vi.waitFor(() => expect(navigator.top.peek()?.kind).toBe('sheet'))
  navigator.pop(true)
}

it('keeps what it shows when a later load fails, and says when the booklist is gone', async () => {
  await signInTestReader(storage)
  const { core, catalog } = await open(rain().id)
  await vi.waitFor(() => expect(catalog.works.value).toHaveLength(6))
  server.next(`${collections}/${rain().id}`, { status: 500 })
  await core.load()
  expect([core.detail.value?.title, core.trouble.value]).toEqual([rain().title, null])
  expect(storage.readRecord(recentlyViewed)).toMatchObject([{ kind: 'collection', id: rain().id, bookCount: 6 }])
  server.state.setBooklists([])
  await core.load()
  expect(core.trouble.value).toBe('gone')
})

it('shows the best rated first, without losing the curator’s numbers, and groups of works', async () => {
  await signInTestReader(storage)
  const { catalog, tags } = await open(listNamed('校样里舍不得改的书').id)
  await vi.waitFor(() => expect(tags.all.value.items).not.toEqual([]))
  catalog.sort.value = 'rating'
  const ratings = catalog.shown.value.map(({ ratingAverage }) => ratingAverage ?? 0)
  expect(ratings).toEqual([...ratings].sort((a, b) => b - a))
  expect(catalog.numbers.value.get(catalog.works.value[2]!.workId)).toBe(3)
  const [tag] = tags.all.value.items
  tags.select(tag!.tagId)
  expect(catalog.shown.value.map(({ workId }) => workId).sort()).toEqual([...tag!.workIds].sort())
  await tags.writing(tag!).run({ isGone: true })
  expect(catalog.shown.value).toHaveLength(6)
})

it('leaves what another keeper has made of a group meanwhile', async () => {
  await signInTestReader(storage)
  const list = listNamed('校样里舍不得改的书')
  const [group] = list.groups
  const { tags } = await open(list.id)
  await vi.waitFor(() => expect(tags.all.value.items).not.toEqual([]))
  const theirs = { ...group!, name: 'Theirs', workIds: [...group!.workIds, 'theirs'] }
  server.state.setBooklists(
    server.state.booklists().map((it) => (it.id === list.id ? { ...it, groups: [theirs] } : it)),
  )
  const [tag] = tags.all.value.items
  const writing = tags.writing(tag!)
  await writing.run({ name: tag!.name, workIds: [...tag!.workIds, 'ours'] })
  expect(listNamed(list.title).groups).toMatchObject([{ name: 'Theirs', workIds: [...theirs.workIds, 'ours'] }])
  // What may have arrived without an answer is no other keeper's.
  server.next(`${collections}/${list.id}/local-tags/${tag!.tagId}`, { drop: 'answer', times: 4 })
  const ends = [await inNoTime(() => writing.run({ name: 'Wrong' })), await writing.run({ name: tag!.name })]
  expect(ends).toMatchObject([{ end: 'unknown' }, { end: 'done' }])
  expect(listNamed(list.title).groups).toMatchObject([{ name: tag!.name, workIds: theirs.workIds }])
})

it('lets a newcomer join before the first post, which then stands among the others', async () => {
  await signInTestReader(storage)
  server.state.memberships.set(server.state.accounts.byIdentifier('reader')!, [])
  const { discussion, core } = await open(rain().id)
  await vi.waitFor(() => expect(discussion.membership.mustJoin.value && core.isOpen.value).toBe(true))
  const declined = discussion.post('', 'Not yet')
  await vi.waitFor(() => expect(navigator.top.peek()?.kind).toBe('sheet'))
  navigator.pop()
  expect(await declined).toBeNull()
  const posted = discussion.post('Rain', 'It rains here as well')
  await agree()
  expect(await posted).toBe('published')
  expect(discussion.comments.items.value[0]).toMatchObject({ hasTitle: true, body: 'Rain\nIt rains here as well' })
  expect(discussion.membership.level.value).not.toBeNull()
})

it('reads a like again when its answer got lost, instead of flipping it back', async () => {
  await signInTestReader(storage)
  const { discussion } = await open(rain().id)
  await vi.waitFor(() => expect(discussion.comments.items.value).not.toEqual([]))
  const { id, likeCount, liked } = discussion.comments.items.value.at(-1)!
  server.next(`${collections}/${rain().id}/discussion/${id}/like`, { drop: 'answer' })
  await discussion.like(id)
  expect(discussion.byId(id)).toMatchObject({ liked: !liked, likeCount: likeCount + (liked ? -1 : 1) })
  expect(server.log.filter(({ path }) => path.endsWith('/like'))).toHaveLength(1)
})

it('takes a like back and says why when the discussion has been closed meanwhile', async () => {
  await signInTestReader(storage)
  const { discussion, core } = await open(rain().id)
  await vi.waitFor(() => expect([core.isOpen.value, discussion.comments.items.value.length]).toEqual([true, 3]))
  const post = discussion.comments.items.value.at(-1)!
  server.state.setBooklists(
    server.state.booklists().map((it) => (it.id === rain().id ? { ...it, discussion: 'closed_by_owner' } : it)),
  )
  await discussion.like(post.id)
  expect(discussion.byId(post.id)).toMatchObject({ liked: post.liked, likeCount: post.likeCount })
  expect(discussion.notice.value).toEqual({ commentId: post.id, text: expect.stringMatching(/./) })
  await vi.waitFor(() => expect(core.discussionStatus.value).toBe('closed_by_owner'))
})

it('opens a thread from outside at the reply that was meant, and leads on to the rest of it', async () => {
  await signInTestReader(storage)
  const list = listNamed('一人一句，写到天亮')
  const post = server.state.posts.under('collection_discussion_post', list.id, null)[0]!
  const replies = server.state.posts.repliesTo(post, null)
  const wanted = replies[40]!
  const controller = await openPost(list.id, { discussionId: post.id, replyId: wanted.id })
  await vi.waitFor(() => expect(controller.thread.value?.comments.items.value.length).toBeGreaterThan(40))
  const thread = controller.thread.value!
  expect(thread.byId(wanted.id)?.body).toBe(wanted.body)
  expect([thread.replyCount.value, controller.post.value?.id]).toEqual([replies.length, post.id])
  expect([controller.isSought, (await openPost(list.id, { discussionId: post.id })).isSought]).toEqual([false, true])
  expect(storage.readRecord(recentlyViewed)).toMatchObject([{ kind: 'collection', id: list.id }])
  await thread.comments.more()
  expect(thread.byId(replies[41]!.id)).not.toBeNull()
  // Behind hundreds of others.
  server.next(`${collections}/${list.id}/discussion/${post.id}/replies`, { drop: 'answer' })
  expect(await thread.submit('And then it was light')).toBe('published')
})

it('opens a post from a notice once, over the booklist, and both show what happens there', async () => {
  await signInTestReader(storage)
  const [post] = server.state.posts.under('collection_discussion_post', rain().id, null)
  const booklist = await open(rain().id, { discussionId: post!.id })
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/discussion-detail'))
  const page = await threadInFront()
  const { replyCount } = booklist.discussion.byId(post!.id)!
  const thread = page.thread.value!
  await vi.waitFor(() => expect(thread.comments.isLoading.value).toBe(false))
  expect(await thread.submit('Here too')).toBe('published')
  expect(booklist.discussion.byId(post!.id)?.replyCount).toBe(replyCount + 1)
  expect(await thread.submit('Wait #pending')).toBe('pending')
  expect(booklist.discussion.byId(post!.id)?.replyCount).toBe(replyCount + 1)
})

it('leads from a post that is gone back to the booklist it was opened from', async () => {
  await signInTestReader(storage)
  const booklist = await open(rain().id, { discussionId: 'gone' })
  const page = await vi.waitFor(() => {
    const controller = navigator.topPage.peek()?.controller as DiscussionPostController | undefined
    expect(controller?.isGone?.value).toBe(true)
    return controller!
  })
  page.openBooklist()
  expect([navigator.topPage.peek()?.controller, navigator.pages.length]).toEqual([booklist, 2])
})

it('complains of nothing when only a discussion fails that the page does not show', async () => {
  await signInTestReader(storage)
  const list = server.state
    .booklists()
    .find(({ visibility, discussion }) => visibility === 'public' && discussion === 'not_open')!
  const controller = await open(list.id)
  await vi.waitFor(() => expect(controller.core.detail.value).not.toBeNull())
  const toasts = vi.spyOn(VarnelToast, 'show')
  server.next(`${collections}/${list.id}/discussion`, { status: 409 })
  await controller.refresh()
  expect([controller.hasDiscussion.value, toasts.mock.calls]).toEqual([false, []])
})

it('closes the page of a deleted post wherever it stands, and no other', async () => {
  await signInTestReader(storage)
  const { discussion, openPost } = await open(rain().id)
  await vi.waitFor(() => expect(discussion.comments.items.value).not.toEqual([]))
  await discussion.post('', 'To be deleted')
  const { id } = discussion.comments.items.value[0]!
  openPost(id)
  const page = await threadInFront()
  const removing = page.remove()
  void navigator.push('/user-home', { userId: 'somebody' })
  expect(await removing).toBe(true)
  expect(navigator.pages.map(({ name }) => name)).toEqual(['/', '/booklist-detail', '/user-home'])
  expect(discussion.byId(id)).toBeNull()
})

it('shows a private booklist to others once it is public, and takes it away with its page', async () => {
  await signInTestReader(storage)
  const controller = await open(listNamed('总有一天会读').id)
  const { core, management } = controller
  await vi.waitFor(() => expect(core.isOwn.value).toBe(true))
  server.next(`${collections}/${core.collectionId}`, { status: 403 })
  await management.setPublic(true)
  expect([core.canShare.value, management.visibilityError.value]).toEqual([false, expect.any(String)])
  await management.setPublic(true)
  expect([core.canShare.value, management.visibilityError.value]).toEqual([true, null])
  expect(await controller.deleteBooklist()).toBe(true)
  expect(navigator.pages.map(({ name }) => name)).toEqual(['/'])
})

it('lets a keeper pin a post and set the rules, and keeps an open thread with what is typed there', async () => {
  await signInTestReader(storage)
  const { userId } = server.state.accounts.byIdentifier('reader')!
  server.state.setBooklists(
    server.state.booklists().map((it) => (it.id === rain().id ? { ...it, managers: [userId] } : it)),
  )
  const { discussion, openPost } = await open(rain().id)
  await vi.waitFor(() => expect(discussion.highlights.value?.canEdit).toBe(true))
  const { id } = discussion.comments.items.value.at(-1)!
  openPost(id)
  const page = await threadInFront()
  page.thread.value!.draft.value = 'Half a thought'
  server.next(`${collections}/${rain().id}/discussion`, { delayMs: 60 })
  const older = discussion.comments.refresh()
  await discussion.togglePin(id)
  await older
  server.next(`${collections}/${rain().id}/discussion`, { status: 500 })
  await discussion.comments.refresh()
  expect([discussion.pinned.value?.id, page.post.value?.id, rain().pinnedPostId]).toEqual([id, id, id])
  expect(page.thread.value?.draft.value).toBe('Half a thought')
})

it('keeps the rules that a keeper is writing until the server has taken them', async () => {
  await signInTestReader(storage)
  const own = listNamed('校样里舍不得改的书')
  const { discussion } = await open(own.id)
  await vi.waitFor(() => expect(discussion.highlights.value?.canEdit).toBe(true))
  discussion.toggleRulesEditor()
  discussion.rulesDraft.value = ' Only proofs '
  server.next(`${collections}/${own.id}/discussion/rules`, { status: 400 })
  await discussion.saveRules()
  expect([discussion.isEditingRules.value, discussion.rulesDraft.value]).toEqual([true, ' Only proofs '])
  await discussion.saveRules()
  expect([discussion.isEditingRules.value, discussion.highlights.value?.rulesText]).toEqual([false, 'Only proofs'])
})

it('shows a post once when it was let through meanwhile, and asks again for a summary that failed', async () => {
  await signInTestReader(storage)
  const controller = await open(rain().id)
  const { discussion, catalog } = controller
  await vi.waitFor(() => expect(catalog.works.value).not.toEqual([]))
  const { workId } = catalog.works.value.at(-1)!
  server.next(`/api/v1/reader/works/${workId}`, { status: 500 })
  const summary = catalog.summaryOf(workId)
  expect(await discussion.post('', 'Drizzle #pending')).toBe('pending')
  await vi.waitFor(() => expect(summary.value).toBe(''))
  const { posts } = server.state
  const [held] = discussion.ownSubmissions.value
  posts.edit(posts.byId(held!.id)!, 'Drizzle')
  await controller.refresh()
  await vi.waitFor(() =>
    expect([discussion.ownSubmissions.value, summary.value]).toEqual([[], expect.stringMatching(/./)]),
  )
  expect(discussion.byId(held!.id)?.body).toBe('Drizzle')
})

it('offers nothing that only servers under test have', async () => {
  await signInTestReader(storage)
  vi.spyOn(HttpUtil.prototype, 'unpublishedContractsEnabled', 'get').mockReturnValueOnce(false)
  const { core, discussion } = await open(rain().id)
  await vi.waitFor(() => expect([core.detail.value, discussion.comments.items.value[0]]).not.toContain(undefined))
  await core.load()
  expect([core.isTestServer, discussion.highlights.value]).toEqual([false, null])
  const asked = server.log.map(({ path }) => path.slice(`${collections}/${rain().id}`.length))
  expect(asked.filter((path) => /notices|local-tags|management/.test(path))).toEqual([])
})

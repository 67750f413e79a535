import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { chapterIdOf, idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { authorWorkApi } from '../../api/publishing/author-work-api'
import { emptyChapter, newDraft } from '../../common/authoring/draft'
import { draftStore } from '../../common/authoring/draft-store'
import { coinPurchaseService } from '../../common/coins/coin-purchase-service'
import { coinUnlocks } from '../../common/coins/coin-unlocks'
import { CreatorWorkArgs } from '../../common/route-arguments/create-center-routes'
import { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { DirectMessageChatArgs } from '../../common/route-arguments/message-routes'
import { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { openTestPage } from '../../common/test-device'
import { newIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import type { CreatorWorkController } from '../../pages/create-center/work/work-controller'
import type { EssayDetailController } from '../../pages/essays/essay-detail-controller'
import type { ExploreController } from '../../pages/explore/explore-controller'
import type { DirectMessageChatController } from '../../pages/messages/chat-controller'
import type { ProfileController } from '../../pages/profile/profile-controller'
import type { HomeSearchController } from '../../pages/search/home-search-controller'
import { renameBook } from '../../pages/shelf/books/rename-sheet'
import type { ShelfBookEntry } from '../../pages/shelf/books/shelf-books'
import { openReader } from '../../reader/session/test-reader'
import { readerSelectionActions } from '../../reader/view/marks/selection-actions'
import { readsFrom, says, startScreens, tap, write } from './test-screens'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {}, askBeforeUnload: () => () => {} }))

let server: LocalServer
beforeEach(async () => {
  server = createLocalServer()
  await startScreens(server.fetch)
})
afterEach(() => void navigator.replaceAll('/'))

const work = (name: string) => idOf('work', name)
const person = (name: string) => idOf('person', name)

it.each([
  ['/home/notification-center', ['沈渡, 2 unread'], '/direct-message', { peerUserId: person('shen-du') }],
  ['/home/direct-message-requests', ['Tobias Finch'], '/direct-message', { peerUserId: person('tobias-finch') }],
  [
    '/home/notification-center',
    ['Unread, 顾北辰 replied to your comment'],
    '/reader',
    { workId: work('leeks'), options: { bookmarkPosition: { paragraphIndex: 0 } } },
  ],
  ['/home/search', ['1 不识字的人送信最快'], '/book-detail', { workId: expect.any(String) }],
  ['/profile/liked-content', ['周不疑 出处是'], '/reader', { options: { showComments: true } }],
  [
    '/profile/liked-content',
    ['Posts', '沈渡 就在这时'],
    '/booklist-detail',
    { place: { discussionId: expect.any(String) } },
  ],
] as const)('%s leads by %s to its place', async (route, taps, expected, args) => {
  await openTestPage(route)
  for (const name of taps) await tap(name)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe(expected))
  expect(navigator.top.value?.args).toMatchObject(args)
})

it('a kind of books leads to those books', async () => {
  const { findBooks } = await openTestPage<ExploreController>('/explore')
  findBooks.openContentTag('mystery')
  await says('Mystery')
})

it('the number of followers leads to the followers', async () => {
  const me = await openTestPage<ProfileController>('/profile')
  void me.openFollowList('followers')
  await says('粉丝 共 3 人')
})

it('an essay is changed from the words it has', async () => {
  const essay = await openTestPage<EssayDetailController>(
    '/essay-detail',
    new EssayDetailArgs(idOf('essay', 'postscript-for-my-mother.yaml')),
  )
  await vi.waitFor(() => expect(essay.essay.value).not.toBeNull())
  void essay.edit()
  await says('母亲不识几个字，却是我的第一位读者。')
})

it('a chapter that is paid for shows in the balance, and as spent', async () => {
  await openTestPage('/profile/spending')
  await says('Your coins 800')
  const chapterId = chapterIdOf('drum-still-beating', 2)
  const workId = work('drum-still-beating')
  await find(coinUnlocks).run(workId, { workId, chapterId, expectedPriceCoins: 15 })
  await says('Your coins 785')
  await says('-15 coins')
})

it('an author sees the price that readers pay from now on', async () => {
  const page = await openTestPage<CreatorWorkController>(
    '/create-center/creator-work-detail',
    new CreatorWorkArgs(work('paper-boat-inn')),
  )
  await vi.waitFor(() => expect(page.price.canSet.value).toBe(true))
  await says('10 coins')
  await page.price.save({ chapterPriceCoins: 25, workUnlockPriceCoins: null })
  await says('25 coins')
})

it('an old query brings its own results back', async () => {
  const search = await openTestPage<HomeSearchController>('/home/search')
  for (const query of ['脚底下', '灯河', '韭葱']) search.submit(query)
  search.clearInput()
  await tap('灯河')
  await says('灯河夜话')
})

it('a wish for a book says who wrote it', async () => {
  const search = await openTestPage<HomeSearchController>('/home/search')
  search.submit('没有这本书')
  await tap('search-wish')
  await write('book-wish-author', '佚名')
  await tap('book-wish-submit')
  const wish = { title: '没有这本书', author_hint: '佚名' }
  await vi.waitFor(() => expect(server.log.find(({ path }) => path.endsWith('/book-wishes'))?.body).toMatchObject(wish))
})

it('a price is changed from what readers pay now', async () => {
  await openTestPage('/create-center/creator-work-detail', new CreatorWorkArgs(work('paper-boat-inn')))
  await tap('creator-work-price')
  await says('Coins a chapter · 5–99\n10')
})

it('a highlight opens at its own words, in their language', async () => {
  await openTestPage('/profile/notes-highlights')
  await tap('I am not asked for advice')
  await readsFrom('I am not asked for advice')
})

it('an order says that it waits for its payment', async () => {
  await find(coinPurchaseService).buy({ packageKey: 'coins_300', storeProductId: '', coins: 300, region: 'JP' })
  await openTestPage('/profile/spending')
  await tap('Orders')
  await says('To be paid 660.00 JPY')
})

it('the page for a payment takes our place where the browser opens no tabs', async () => {
  await find(coinPurchaseService).buy({ packageKey: 'coins_300', storeProductId: '', coins: 300, region: 'JP' })
  const assign = vi.fn()
  vi.stubGlobal('window', { open: () => null })
  vi.stubGlobal('location', { href: 'https://app.test/', assign })
  await openTestPage('/profile/spending/recharge')
  await tap('coin-open-checkout')
  expect(assign).toHaveBeenCalledWith(find(coinPurchaseService).open.value[0]!.checkoutUrl)
})

it('somebody may write again who was blocked', async () => {
  await openTestPage('/profile/settings/privacy')
  await tap('Blocked people')
  await tap(`unblock-${person('bastien-roux')}`)
  await says('Blocked people Silas Grove')
  expect((await find(readerDirectMessageApi).blockedPeers().ask()).map(({ displayName }) => displayName)).toEqual([
    'Silas Grove',
  ])
})

it('a book of the reader’s own gets another title, and keeps its author', async () => {
  const bookId = idOf('own-book', 'ferry-log')
  await openTestPage('/shelf/personal-library/book', new PersonalLibraryBookArgs(bookId))
  await tap('personal-library-edit')
  await write('personal-library-edit-title', 'A Ferry')
  await tap('personal-library-edit-save')
  await says('A Ferry Ada Pell')
  void renameBook({ id: bookId, title: 'A Ferry' } as ShelfBookEntry)
  await write('personal-library-rename-input', 'The Log')
  await tap('personal-library-rename-submit')
  await says('The Log Ada Pell')
})

it('of a draft only the chapter goes that its author deletes', async () => {
  const workId = work('letters-to-the-tide')
  const second = { title: 'Low water', body: 'Only mud.', headerAssetId: null }
  await find(authorWorkApi).appendChapter(workId, second, newIdempotencyKey())
  await openTestPage('/create-center/creator-work-detail', new CreatorWorkArgs(workId))
  await says('2. Low water')
  await tap('creator-work-chapter-delete', 1)
  await tap('Delete')
  await says('Chapters 1. 第一封 Draft · 43 words Revisions Delete Chapters are published')
})

it('a story counts the chapters that wait for it, not those of others', async () => {
  const chapter = { ...emptyChapter, body: 'The lamp was out.' }
  for (const name of ['paper-boat-inn', 'letters-to-the-tide']) {
    find(draftStore).save(newDraft({ id: name, workId: work(name), chapters: [chapter] }))
  }
  await openTestPage('/create-center/update-serial')
  await says('纸船客栈 Published 3 chapters, 1 chapter · Draft')
})

it.each([
  ['a translation', 'drum-still-beating', 'translation'],
  ['the original', 'lamp-river', 'content'],
] as const)('a correction of %s is about that', async (_, name, category) => {
  const reader = openReader(work(name))
  const selection = { chapterId: chapterIdOf(name, 1), spans: [{ paragraphIndex: 0, start: 0, end: 4 }] }
  await vi.waitFor(() => readerSelectionActions(reader, selection).correction!.onTap!())
  expect(navigator.top.value).toMatchObject({ name: '/profile/feedback', args: { category } })
})

it('a report begins with the message that it is made from', async () => {
  const args = new DirectMessageChatArgs(person('shen-du'))
  const { actions } = await openTestPage<DirectMessageChatController>('/direct-message', args)
  await vi.waitFor(() => expect(actions.reportable.length).toBeGreaterThan(1))
  const message = actions.reportable[1]!
  void actions.openForMessage(message)
  for (const name of ['Report', 'Next', 'Spam', 'Send']) await tap(name)
  const report = { evidence_message_ids: [message.messageId] }
  await vi.waitFor(() => expect(server.log.find(({ path }) => path.endsWith('/reports'))?.body).toMatchObject(report))
})

it('the shelf’s news can be narrowed to reviews, and say how these are liked and answered', async () => {
  await openTestPage('/shelf')
  await tap('News')
  await tap('Reviews')
  await says('32 4 沈 沈渡 Simplified Chinese wrote a review 上门开锁')
})

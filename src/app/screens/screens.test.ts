import type { Signal } from '@preact/signals'
import { h } from 'preact'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { chapterIdOf, idOf } from '../../../server/library/ids'
import { createLocalServer } from '../../../server/local-server'
import { ReaderWeeklyReadingStats } from '../../api/reader/reading-stats'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { CreatorWorkStatsArgs } from '../../common/route-arguments/create-center-routes'
import { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { UserHomeArgs } from '../../common/route-arguments/people-routes'
import { ReadingMarksBookArgs } from '../../common/route-arguments/records-routes'
import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { openTestPage, signInTestReader } from '../../common/test-device'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import type { PageController } from '../../navigation/page-controller'
import type { ArgumentsOf, RouteName } from '../../navigation/route'
import type { ExploreController } from '../../pages/explore/explore-controller'
import type { ReadingMarksController } from '../../pages/profile/marks/reading-marks-controller'
import { ReadingCard } from '../../pages/profile/reading-card'
import type { ShelfController } from '../../pages/shelf/shelf-controller'
import { windowSize } from '../../platform/screen'
import { openReader, startReaderDevice } from '../../reader/session/test-reader'
import { ReaderChapterNotes } from '../../reader/view/annotation/chapter-notes'
import { ReaderCoinUnlock } from '../../reader/view/trial-end/coin-unlock'
import { says, startScreens } from './test-screens'

// A Thursday: what a week holds hangs on how much of it has passed.
vi.hoisted(() => vi.setSystemTime('2026-03-12T12:00:00Z'))
vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {}, askBeforeUnload: () => () => {} }))

beforeEach(() => startScreens(createLocalServer().fetch))
afterEach(() => void navigator.replaceAll('/'))

const work = (name: string) => idOf('work', name)

interface Screen {
  readonly route: RouteName
  readonly expected: readonly string[]
  readonly open: () => Promise<PageController>
}
const screen = <Name extends RouteName>(route: Name, args: ArgumentsOf<Name>, ...expected: string[]): Screen => ({
  route,
  expected,
  open: () => openTestPage(route, ...args),
})

interface Timed extends PageController {
  readonly period: Signal<'week' | 'month'>
}

describe('numbers and names stand where they belong', () => {
  it.each([
    screen(
      '/book-detail',
      [new BookDetailArguments(work('leeks'))],
      'Original language English Reading language Simplified Chinese',
      'Readers 4.8K On shelves 622 Comments 3',
      '3.9 206 ratings 5 29% 4 42%',
      '2 reviews',
    ),
    screen('/book-detail', [new BookDetailArguments(work('drum-still-beating'))], 'Replies: 2 · Helpful: 57'),
    screen('/book-detail/reviews', [new BookDetailArguments(work('drum-still-beating'))], '2 replies'),
    screen('/explore/rankings', [], '不识字的人送信最快 车在野 Simplified Chinese 287,753 readers'),
    screen('/home/notification-center', [], '2 Replies 12 in all 1 Likes 9 in all', '米小满, They took back a message'),
    screen('/essay-detail', [new EssayDetailArgs(idOf('essay', 'seasick-on-land.yaml'))], 'Like 73 Comment 14 Save 2'),
    screen('/essay-detail', [new EssayDetailArgs('deleted')], 'This is gone'),
    screen('/user-home', [new UserHomeArgs(idOf('person', 'zhou-buyi'))], '2 Following 3 Followers 1 Booklists'),
    screen('/user-home', [new UserHomeArgs('deleted')], 'This is gone'),
    screen('/user-home', [new UserHomeArgs(null)], '3 Finished 40 Notes 4 Booklists', '“短斤少两”, read'),
    screen(
      '/booklist-detail',
      [new BooklistDetailArgs(idOf('booklist', 'proofs-i-loved'))],
      '6 books · 188 subscribers',
      'All 一口气读完 2 要留到明天 2',
    ),
    screen(
      '/create-center',
      [],
      'Create Draft New chapter 1 ongoing serial',
      '灯河夜话 Published 1 chapter · Simplified Chinese',
    ),
    screen('/profile', [], '7 关注 3 粉丝'),
    screen('/profile/spending', [], 'Your coins 800 Bought: 680 · bonus: 120', 'Received +680 coins 6 days ago'),
    screen(
      '/profile/creator-benefits',
      [],
      'Ready to pay out 38.14 CNY Earned 95.35 CNY Pending 19.07 CNY',
      'Before refunds 97.30 CNY Refunds 1.95 CNY Settled 76.28 CNY Paid orders 70',
      '灯河夜话 69 orders 94.67 CNY 纸船客栈 1 order 0.69 CNY',
    ),
    screen(
      '/create-center/creator-work-stats',
      [new CreatorWorkStatsArgs(work('lamp-river'))],
      'On shelves 4402 Comments Reviews 1 On chapters 3 On paragraphs 2',
      'Started 22,253 Kept reading 10,236 Finished 4228',
    ),
    screen('/profile/reading-marks/book', [new ReadingMarksBookArgs(work('lamp-river'), '')], '灯河夜话 7 marks'),
    screen('/profile/reading-week', [], 'Books 6 Finished 1 Highlights 40 Notes 10'),
    screen('/profile/my-ratings', [], '4 books rated 关于本小区', '冻饺子 Simplified Chinese 谷雨田 4 of 5'),
  ])('$route', async ({ open, expected }) => {
    await open()
    for (const part of expected) await says(part)
  })

  it('what was read this week', async () => {
    const week = ReaderWeeklyReadingStats({ streak_days: 6, works: [{ work_id: 'a' }, { work_id: 'b' }] })
    await says('2 books 6 days in a row', () => h(ReadingCard, { week, latestTitle: null }))
    // Until there is an answer, nobody knows that it was none.
    await says('This week – books M T W', () => h(ReadingCard, { week: null, latestTitle: null }))
  })

  it('booklists on the shelf', async () => {
    const shelf = await openTestPage<ShelfController>('/shelf')
    shelf.select('booklists')
    await says('Updates 1 Got it “冷的设定，热的人” has new books')
    await says('全世界的外婆 Curated by The editors 7')
  })

  it('marks, by the book', async () => {
    const marks = await openTestPage<ReadingMarksController>('/profile/reading-marks')
    marks.view.value = 'byBook'
    await says('灯河夜话 7 highlights · 2 notes')
  })

  it('statistics, by their time', async () => {
    const args = new CreatorWorkStatsArgs(work('lamp-river'))
    const stats = await openTestPage<Timed>('/create-center/creator-work-stats', args)
    stats.period.value = 'week'
    await says('Readers Active 890 New 445')
  })
})

it('a book of the reader’s own says how far they are', async () => {
  const bookId = idOf('own-book', 'ferry-log')
  await openTestPage('/shelf/personal-library/book', new PersonalLibraryBookArgs(bookId))
  await says('5 chapters')
  const { places, units } = find(personalLibrarySession)
  const unitId = units.detailOf(bookId)!.units[2]!.unitId
  await places.saveReadingState(bookId, {
    unitId,
    offset: 10,
    progressRatio: 0.5,
    viewMode: 'source',
    viewLocale: null,
  })
  await says('The first week Read Of bells 50% read What was left in the boat 379 characters')
})

it('a closed chapter says what it costs, and what the whole work does', async () => {
  await signInTestReader(await startReaderDevice(createLocalServer().fetch))
  const { coins } = openReader(work('drum-still-beating'), { chapterId: chapterIdOf('drum-still-beating', 2) })
  await says('Unlock chapter for 15 coins Unlock book for 24 coins', () => h(ReaderCoinUnlock, { coins }))
})

it('the panel of notes lists what stands at the foot of the chapter', async () => {
  await startReaderDevice(createLocalServer().fetch)
  const controller = openReader(work('night-post'))
  await says('pigeonholes Small open boxes', () => h(ReaderChapterNotes, { controller }))
  await says('[2] A halt is a station', () => h(ReaderChapterNotes, { controller }))
})

it('read out, a work says its place among those that everybody talks about', async () => {
  const explore = await openTestPage<ExploreController>('/explore')
  explore.select('trending')
  explore.trending.select('works')
  const [first] = await vi.waitFor(() => {
    const { value } = explore.trending.works.items
    expect(value.length).toBeGreaterThan(1)
    return value
  })
  await says(`No. 1 · ${first!.work.title}`)
})

it('explore draws only the first of very many own booklists', async () => {
  const { findBooks } = await openTestPage<ExploreController>('/explore')
  await vi.waitFor(() => expect(findBooks.owned.items.value).not.toHaveLength(0))
  const [own] = findBooks.owned.items.value
  findBooks.owned.edit(() =>
    Array.from({ length: 900 }, (_, place) => ({ ...own!, collectionId: `${place}`, title: `No. ${place}` })),
  )
  // On a phone the third and on come a moment later.
  const width = vi.spyOn(windowSize.width, 'peek').mockReturnValue(800)
  // The last thing on the page, before what is only read out.
  await says('No. 5 5 Made by AI Simplified Chinese 100%\nSearch')
  width.mockRestore()
})

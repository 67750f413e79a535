/*
 * Runs HomeFeed against a made-up server and checks which item is in view, and in what order the
 * items stand, after paging, reloading, refreshing and removing. Each letter in an answer is the
 * id of one work. A test opens the feed with its first answers, then may swap them, so that the
 * next request brings something else.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { workCommentCountSession } from '../../../common/works/work-comment-counts'
import { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { startReaderDevice } from '../../../reader/session/test-reader'
import { HomeFeed } from './home-feed'

/** What the server answers to each cursor: the ids of works, and the next cursor. */
type Pages = Readonly<Record<string, readonly [works: string, next: string | null]>>

let pages: Pages
let asked: string[]
let owner: PageController

// A path with a work's id gets the detail of that work, and its title occurs in no answer of the
// feed. Any other request is taken for the feed and noted in order, as 'first' when it has no
// cursor.
beforeEach(async () => {
  asked = []
  owner = new PageController()
  await startReaderDevice(async ({ url }) => {
    const { pathname, searchParams } = new URL(url)
    const [, workId] = pathname.split('/works/')
    if (workId) return Response.json({ work_id: workId, title: `The work ${workId}` })
    const cursor = searchParams.get('cursor') ?? 'first'
    asked.push(cursor)
    const [works, next_cursor] = pages[cursor]!
    return Response.json({
      works: works.split('').map((work_id) => ({ work_id, stats: { comment_count: 6 } })),
      next_cursor,
    })
  })
})
afterEach(() => owner.close())

/**
 * The feed asks by itself once it is built, so the answers have to be in place before.
 */
async function open(first: Pages) {
  pages = first
  const feed = new HomeFeed(owner, new Latest(owner))
  const shown = () => feed.list.items.value.map(({ key }) => key.replace('work:', '')).join('')
  await vi.waitFor(() => expect(shown()).not.toBe(''))
  return { feed, shown, inView: () => feed.current.value?.key.replace('work:', '') }
}

// With at most three items the first card is always near the end, so only the cursor '1', coming a
// second time, stops the asking.
it('goes on where a page brings nothing new, until the server leads round in a circle', async () => {
  const { shown } = await open({ first: ['aba', '1'], 1: ['ab', '2'], 2: ['bc', '1'] })
  await vi.waitFor(() => expect(shown()).toBe('abc'))
  expect(asked).toEqual(['first', '1', '2'])
})

// Item c is in view at index 2 before the reload. In the last row it is missing from the answer
// but held, so it is put before e.
it.each([
  ['at the item in view, if it is still there', 'eacd', false, 'c'],
  ['at the first item, if it is gone', 'efgh', false, 'e'],
  ['at the item in view, if the reader has gone on with it', 'efgh', true, 'c'],
])('after a long absence begins %s', async (_where, works, hasReadOn, expected) => {
  const { feed, inView } = await open({ first: ['abcd', null] })
  feed.show(2)
  pages = { first: [works, null] }
  await feed.reload(() => hasReadOn)
  expect(inView()).toBe(expected)
})

it('puts what is new behind the first card, for who is still there', async () => {
  const { feed, shown, inView } = await open({ first: ['abcd', null] })
  pages = { first: ['efab', null] }
  await feed.reload(() => false)
  expect([inView(), shown()]).toEqual(['a', 'aefb'])
})

// Taking out b at index 1 leaves a, c, d, and index 1 is now c.
it('begins at the first item for who asks for others, and later stays where one is taken out', async () => {
  const { feed, inView } = await open({ first: ['abcd', null] })
  feed.show(2)
  await feed.refresh()
  expect(inView()).toBe('a')
  feed.show(1)
  feed.list.remove('work:b')
  expect(inView()).toBe('c')
})

// The 5 is an older count, as another page may still hold it. The refresh brings 6 again, which
// replaces the 7 counted on the device.
it('counts no comment twice that the server knows of by now, and none less on other pages', async () => {
  const { feed } = await open({ first: ['abcd', null] })
  const comments = find(workCommentCountSession)
  expect(comments.countFor('a', 5)).toBe(6)
  comments.increment('a')
  expect(comments.countFor('a', 5)).toBe(7)
  await feed.refresh()
  expect(comments.countFor('a', 5)).toBe(6)
})

// The update swaps the item's object during the reload, so the new title has to be put on the item
// as it is by then.
it('keeps the work in view in another language, and tells of it in that one', async () => {
  const { feed, inView } = await open({ first: ['abcd', null] })
  feed.show(2)
  pages = { first: ['efgh', null] }
  const changed = feed.changeLanguage()
  // Something else may be told of it meanwhile.
  feed.list.update('work:c', (item) => ({ ...item }))
  await changed
  const item = feed.current.value
  expect([inView(), item?.kind === 'work' && item.feedWork.work.title]).toEqual(['c', 'The work c'])
})

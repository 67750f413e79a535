/*
 * Checks the booklist APIs against a local server made anew before each test, and the models and
 * the title splitter with hand-made input. The API tests share one signed-in HTTP client, so a
 * booklist made through one API can be changed and read through the other.
 */
import { beforeEach, expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import type { HttpUtil } from '../../net/http-util'
import { provideTexts } from '../../text/provide-texts'
import { ExploreApi } from '../explore/explore-api'
import { signedInHttp } from '../test-account'
import { CollectionDiscussionStatus, ReaderCollectionDetail } from './collection-detail'
import { discussionTextOf } from './discussion'
import { ReaderBooklistApi } from './reader-booklist-api'
import { ReaderCollectionApi } from './reader-collection-api'

let http: HttpUtil
let api: ReaderCollectionApi
let mine: ReaderBooklistApi

beforeEach(async () => {
  await provideTexts('en')
  http = signedInHttp(createLocalServer())
  api = new ReaderCollectionApi(http)
  mine = new ReaderBooklistApi(http)
})

it('makes a booklist, changes it and tells the lists of it', async () => {
  const { collectionId } = await mine.create('Rain', '', [])
  // The signal is static and outlives a single test, so the test compares it with its value just
  // before the update instead of with a fixed number.
  const before = ReaderCollectionApi.visibilityRevision.value
  await api.update(collectionId, { title: 'Heavy rain', description: 'For wet days', workIds: [] })
  expect(await api.detail(collectionId).ask()).toMatchObject({ title: 'Heavy rain', owned: true, bookCount: 0 })
  expect(ReaderCollectionApi.visibilityRevision.value).toBe(before + 1)
  expect((await mine.myBooklists().ask()).items.some((item) => item.collectionId === collectionId)).toBe(true)
})

it('reads a discussion with its threads', async () => {
  const lists = (await new ExploreApi(http).publicBooklists(20).ask()).items
  const details = await Promise.all(lists.map(({ collectionId }) => api.detail(collectionId).ask()))
  // Relies on the local server having an opened discussion among the 20 booklists asked for.
  // Without one, `opened` is undefined and the next line throws.
  const opened = details.find(({ discussionStatus }) => CollectionDiscussionStatus.hasOpened(discussionStatus))!
  const { items } = await api.discussion(opened.collectionId).ask()
  const [post] = items
  expect(await api.discussionPost(opened.collectionId, post!.id)).toMatchObject({ id: post!.id })
})

/**
 * A valid change by default; each case overrides one or two fields through `more`, which is spread
 * last and so wins.
 */
const change = (more: object) => ({
  latest_membership_change: { changed_at: '2026-01-02T03:04:05Z', added_count: 2, removed_count: 0, ...more },
})

// The refused cases are a time without a zone, a count given as a string, and a count of 0.
it.each([
  [{}, 2],
  [{ changed_at: '2026-01-02T03:04:05' }, undefined],
  [{ added_count: '2' }, undefined],
  [{ added_count: 0 }, undefined],
])('tells of new works when the server says exactly what changed: %o', (more, addedCount) => {
  expect(ReaderCollectionDetail(change(more)).latestMembershipChange?.addedCount).toBe(addedCount)
})

it('names each new work once', () => {
  // Of five entries, the second 'a' and the blank id drop out, which leaves three although
  // `added_count` says 5.
  const added_books = ['a', 'a', ' ', 'b', 'c'].map((work_id) => ({ work_id, title: 'T' }))
  const { latestMembershipChange } = ReaderCollectionDetail(change({ added_count: 5, added_books }))
  expect(latestMembershipChange?.addedBooks.map(({ workId }) => workId)).toEqual(['a', 'b', 'c'])
})

// The 61 characters are one more than a title may have, so the body stays whole. In the first case
// both parts are trimmed after the split.
it.each([
  ['Title \n the rest ', { title: 'Title', content: 'the rest' }],
  [`${'字'.repeat(61)}\nrest`, { title: null, content: `${'字'.repeat(61)}\nrest` }],
  ['Only a title', { title: 'Only a title', content: '' }],
])('sets the title of a post apart: %j', (body, expected) => {
  expect(discussionTextOf({ hasTitle: true }, body)).toEqual(expected)
})

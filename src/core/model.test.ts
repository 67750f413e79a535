import { expect, it } from 'vitest'
import { flag, int, intWithin, list, model, objectOrNull, pageOf, text, unlessFalse, word } from './model'

const Tag = model({ label: text('label') })
const Follower = model(
  {
    name: text('display_name'),
    isFollowed: flag('is_followed'),
    role: word('role', ['author', 'reader'], 'reader'),
    tags: list('tags', Tag),
  },
  { isAuthor: ({ role }) => role === 'author' },
)

it('reads what the server sends, and has an answer to what it leaves out', () => {
  expect(Follower({ display_name: 'Ada', is_followed: 'true', role: 'author', tags: [{ label: 'x' }, 7] })).toEqual({
    name: 'Ada',
    isFollowed: false,
    role: 'author',
    tags: [{ label: 'x' }, { label: '' }],
    isAuthor: true,
  })
  expect(Follower({ role: 'Author' })).toMatchObject({ name: '', role: 'reader', tags: [], isAuthor: false })
})

it('lets what is derived follow a change', () => {
  expect(Follower.with(Follower({}), { role: 'author' }).isAuthor).toBe(true)
})

it('reads a page of models together with fields of its own', () => {
  const FollowerPage = model({ ...pageOf(Follower), total: int('total') })
  const page = FollowerPage({ items: [{ display_name: 'Ada' }], next_cursor: '', total: '12' })
  expect([page.items[0]?.name, page.nextCursor, page.total]).toEqual(['Ada', null, 12])
})

it('leaves out what is not wanted', () => {
  const isNamed = ({ label }: { readonly label: string }) => label !== ''
  const tags = [{ label: 'x' }, {}, 7]
  expect(list('tags', Tag, isNamed)({ tags })).toEqual([{ label: 'x' }])
  expect(tags.map((tag) => objectOrNull('tag', Tag, isNamed)({ tag }))).toEqual([{ label: 'x' }, null, null])
})

it.each([
  [int('value', -1), undefined, -1],
  [int('value', -1), '0', 0],
  [intWithin('value', 1, 32), 99, 32],
  [intWithin('value', 1, 32), undefined, 1],
  [unlessFalse('value'), 'false', true],
  [unlessFalse('value'), false, false],
])('%o reads %j as %j', (read, value, expected) => {
  expect(read({ value })).toBe(expected)
})

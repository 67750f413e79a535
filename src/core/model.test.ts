import { expect, it } from 'vitest'
import { flag, int, list, model, pageOf, text, word } from './model'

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

import { expect, it } from 'vitest'
import { trimNotice } from './booklist-notice-views'
import { changedWorks } from './tag-editor'

it.each([
  ['\t\n\u3000 Tonight \u2003\r\n', 'Tonight'],
  ['\u00a0kept\u202f', '\u00a0kept\u202f'],
])('trims a notice as the server does: %j', (typed, sent) => {
  expect(trimNotice(typed)).toBe(sent)
})

it.each([
  ['a new tag has what was chosen, in the booklist’s order', null, ['c', 'a'], ['a', 'c']],
  ['only the name changes', ['c', 'gone', 'a'], ['a', 'c', 'gone'], undefined],
  ['works that have left the booklist keep their place behind', ['gone', 'a'], ['gone', 'b', 'a'], ['a', 'b', 'gone']],
])('%s', (_, former, chosen, sent) => {
  const works = ['a', 'b', 'c'].map((workId) => ({ workId }))
  expect(changedWorks(former && { workIds: former }, works, new Set(chosen))).toEqual(sent)
})

import { expect, it } from 'vitest'
import { withOwnChanges, withOwnText } from './own-changes'

it.each([
  ['nothing of this reader’s', 'abc', 'abc', 'bdca', 'bdca'],
  ['one more, which others have added as well', 'ab', 'abc', 'acbd', 'acbd'],
  ['one more and one fewer', 'abc', 'acd', 'xabc', 'xacd'],
  ['another order', 'abc', 'cab', 'axbc', 'caxb'],
  ['another order, of which others took one out', 'abcd', 'dcba', 'acdx', 'dxca'],
  ['a new one moved to the front', 'ab', 'cab', 'xab', 'xcab'],
])('merges %s', (_what, before, own, theirs, merged) => {
  expect(withOwnChanges([...before], [...own], [...theirs]).join('')).toBe(merged)
})

it.each([
  ['left alone, and changed by others', ['a', 'a'], 'theirs', 'theirs'],
  ['changed by both', ['a', 'b'], 'theirs', 'b'],
  ['turned back after a try that has arrived', ['a', 'b', 'a'], 'b', 'a'],
  ['turned back after a try that never arrived', ['a', 'b', 'a'], 'theirs', 'theirs'],
])('merges a title that was %s', (_what, own, theirs, merged) => {
  const titles = own.map((title) => ({ title }))
  expect(withOwnText(titles, { title: theirs }, 'title')).toBe(merged)
})

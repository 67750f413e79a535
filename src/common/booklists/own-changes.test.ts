import { expect, it } from 'vitest'
import { withOwnChanges } from './own-changes'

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

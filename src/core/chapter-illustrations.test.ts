import { expect, it } from 'vitest'
import { ChapterIllustrations } from './chapter-illustrations'

const [a, b] = ['a'.repeat(64), 'b'.repeat(64)]
const shown = (digest: string, alt = '') => `![${alt}](varnel-epub:${digest})`
const { digestsIn, digestOf, insert, without } = ChapterIllustrations

it('finds each picture once', () => {
  const text = `${shown(b)}\n\nx ${shown(a, 'a boat')} ${shown(b)}\n![x]y](varnel-epub:${a})`
  expect(digestsIn(text)).toEqual([b, a])
  expect([digestOf(`varnel-epub:${a}`), digestOf(` varnel-epub:${a}`), digestOf(null)]).toEqual([a, null, null])
})

it.each([
  ['', 0, 0, '*\n\n|'],
  ['one two', 3, 3, 'one\n\n*\n\n| two'],
  ['one\n\ntwo', 5, 5, 'one\n\n*\n\n|two'],
  ['one\n\ntwo', 3, 3, 'one\n\n*|\n\ntwo'],
  ['one\ntwo', 4, 7, 'one\n\n*\n\n|'],
])('puts a picture into %j, from %i to %i, as a paragraph of its own', (text, start, end, expected) => {
  const edited = insert({ text, start, end }, a)
  const told = `${edited.text.slice(0, edited.start)}|${edited.text.slice(edited.end)}`
  expect(told.replace(shown(a), '*')).toBe(expected)
})

it('takes a picture out with the line that set it apart, and leaves others alone', () => {
  const text = 'one\n\ntwo'
  expect(without(insert({ text, start: 3, end: 3 }, a).text, a)).toBe(text)
  expect(without(`${shown(a)} ${shown(b)}\n\nx`, a)).toBe(` ${shown(b)}\n\nx`)
  expect(without('x\n\n\ny', a)).toBe('x\n\n\ny')
})

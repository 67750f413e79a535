import { expect, it } from 'vitest'
import { essayTextPieces, essayTopicTokens } from './essay-topic-text'

const names = (text: string) => essayTopicTokens(text).map(({ name }) => name)

it.each([
  ['#rain, and #雨天。', ['rain,', '雨天。']],
  ['下雨#雨 ＃Ｒａｉｎ #a#b', ['雨', 'Ｒａｉｎ', 'a']],
  ['say#no a/#b me@#c _#d end# # x', []],
  [`#${'雨'.repeat(20)} #${'雨'.repeat(21)}`, ['雨'.repeat(20)]],
  ['#a/b #a／b #a\u200bb #a¨', []],
  // One sign that stands for four words.
  ['#محمدﷺ', ['محمدﷺ']],
])('finds the topics in %j', (text, expected) => {
  expect(names(text)).toEqual(expected)
})

it('leads to the topics that the essay has, and leaves the rest as text', () => {
  const rain = { key: 'rain', displayName: 'Rain' }
  expect(essayTextPieces('In ＃ＲＡＩＮ and #snow', [rain])).toEqual([
    { text: 'In ', topic: null },
    { text: '＃ＲＡＩＮ', topic: rain },
    { text: ' and #snow', topic: null },
  ])
})

import { expect, it } from 'vitest'
import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { ReaderChapterHeading } from './chapter-heading'

const url = 'https://cdn.example/dawn.png'
const chapter = (title: string, chapter_no = 0, header_image?: object) =>
  ReaderChapterResponse({ title, chapter_no, header_image })
const numberAndTitle = (heading: ReaderChapterHeading | null) => heading && [heading.displayNumber, heading.title]

it.each([
  ['第十二章 风起', 0, [12, '风起']],
  ['第十二章 风起', 40, [40, '风起']],
  [' 第 3 回：归来 ', 0, [3, '归来']],
  ['第一百零五章', 0, [105, '']],
  ['第一〇五章', 0, [105, '']],
  ['第两千三百章—雪', 0, [2300, '雪']],
  ['第二十万章', 0, [0, '第二十万章']],
  ['第1十章', 0, null],
  [`第${'九'.repeat(400)}章 雪`, 0, [0, '雪']],
  ['Prologue', 0, [0, 'Prologue']],
  ['', 0, null],
])('%s of chapter %i is headed %o', (title, chapterNo, expected) => {
  expect(numberAndTitle(ReaderChapterHeading.of(chapter(title, chapterNo)))).toEqual(expected)
})

it('follows the number that the reader counts by', () => {
  const twelfth = chapter('第十二章 风起', 12)
  expect(numberAndTitle(ReaderChapterHeading.of(twelfth, { displayNumber: 7 }))).toEqual([7, '风起'])
  expect(numberAndTitle(ReaderChapterHeading.of(twelfth, { displayNumber: 0 }))).toEqual([0, '第十二章 风起'])
})

it('gives room only to a picture that is there', () => {
  const heading = ReaderChapterHeading.of(chapter('', 0, { url }))!
  expect(ReaderChapterHeading.withImageHeight(heading, 90)).toMatchObject({ headerImage: url, imageHeight: 90 })
  expect(ReaderChapterHeading.of(chapter('', 0, { url }), { withImage: false })).toBeNull()
  const plain = ReaderChapterHeading.of(chapter('Dawn'))!
  expect(ReaderChapterHeading.withImageHeight(plain, 90)).toBe(plain)
})

/*
 * Checks which font size and line limit fitTitle picks, with a plain arithmetic layout in place of
 * a browser's. layOut gives fitTitle a function from size to lines, and each test compares the
 * outcome in a room 220 wide.
 */
import { expect, it } from 'vitest'
import { fitTitle, type TitleLines } from './title-fit'

const width = 220

/** Every character is as wide as it is high, as in Chinese. With `words`, what stands between blanks can't be broken. */
function layOut(title: string, words = false) {
  return (size: number): TitleLines => {
    // At size 36 a line holds floor(220 / 36) = 6 characters, at 24 it holds 9, and at 20 it holds
    // 11.
    const room = Math.floor(width / size)
    const lines = title.split('\n').flatMap((part) => part.match(new RegExp(`.{1,${room}}`, 'gu')) ?? [])
    const last = lines.at(-1) ?? ''
    return {
      count: lines.length,
      last,
      lastIsMeant: title.endsWith(`\n${last}`),
      tailWidth: lines.slice(-2).join('').length * size,
      widestWord: words ? Math.max(...title.split(' ').map(({ length }) => length)) * size : 0,
    }
  }
}

it.each([
  ['one word', '足秤', 36, 2],
  ['two full lines', '上门开锁二十四小时', 36, 2],
  ['a last character that is meant to stand alone', '上门开锁二\n十', 36, 2],
  ['three lines', '一二三四五六七八九十一二三四五六七八九十', 24, 3],
  ['a little more than three lines', '一二三四五六七八九十'.repeat(3), 20, 3],
  ['far more than three lines', '一二三四五六七八九十'.repeat(4), 24, 3],
])('sets %s', (_what, title, fontSize, maxLines) => {
  expect(fitTitle(width, layOut(title))).toEqual({ fontSize, maxLines })
})

// At 36, seven characters split into 6 and 1. The search goes no lower than 0.75 * 36 = 27.
it('sets a title smaller that would leave one character alone, whatever marks follow it', () => {
  const { fontSize, maxLines } = fitTitle(width, layOut('一二三四五六七'))
  expect([fontSize < 36, fontSize >= 27, maxLines]).toEqual([true, true, 2])
})

it('sets a title so small that no word has to be broken', () => {
  const { fontSize } = fitTitle(width, layOut('unbroken', true))
  // Eight letters at 36 are 288 wide, so the size becomes 0.99 * 36 * 220 / 288, about 27.2, just
  // above the floor of 27.
  expect(fontSize).toBeCloseTo((0.99 * width) / 8)
})

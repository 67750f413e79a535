import { afterEach, expect, it } from 'vitest'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { ReaderReadingOptions } from './reading-options'
import { readerTextStyle } from './reading-text-style'

const { defaults } = ReaderReadingOptions

afterEach(() => VarnelTypographyState.useTag('zh-Hans-CN'))

it('opens its lines as the interface language does, whatever the face, but no less than the letters need', () => {
  const lineHeight = (tag = 'en') =>
    readerTextStyle({ ...defaults, fontFamily: 'sans', lineSpacing: 'step130' }, tag).lineHeight
  expect(lineHeight()).toBeCloseTo(2.34)
  VarnelTypographyState.useTag('en')
  expect(lineHeight()).toBeCloseTo(2.08)
  expect(lineHeight('my')).toBeCloseTo(2.535)
})

it('begins with the face of the text’s own language, or the one that the reader fetched', () => {
  const firstFace = (tag: string | null, downloaded?: string) =>
    readerTextStyle(defaults, tag, downloaded).fontFamily!.split(',')[0]
  expect([null, 'ja', 'th'].map((tag) => firstFace(tag))).toEqual([
    '"Noto Serif SC Variable"',
    '"Noto Serif JP Variable"',
    '"Noto Serif Thai Variable"',
  ])
  expect(firstFace('ja', 'Literata')).toBe('"Literata"')
})

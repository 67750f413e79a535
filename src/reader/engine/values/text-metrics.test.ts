import { describe, expect, it } from 'vitest'
import { ReaderAnnotationOptions } from '../../look/annotation-options'
import { ReaderReadingOptions } from '../../look/reading-options'
import { ReaderTextMetrics as Metrics } from './text-metrics'

const metrics: Metrics = {
  width: 350,
  firstPageHeight: 600,
  pageHeight: 700,
  baseStyle: { fontSize: 16, color: 'black', locale: 'zh-Hans-CN' },
  textScale: 1,
  textDirection: 'ltr',
  textAlign: 'start',
  annotationOptions: ReaderAnnotationOptions.defaults,
  readingOptions: ReaderReadingOptions.defaults,
  chapterEndMinHeight: 0,
}

it.each([
  ['colour of the text', { baseStyle: { ...metrics.baseStyle, color: 'white' } }, true],
  ['theme', { readingOptions: { ...metrics.readingOptions, colorTheme: 'night', backgroundIndex: 2 } }, true],
  ['face', { baseStyle: { ...metrics.baseStyle, fontFamily: 'serif' } }, false],
  ['indent', { readingOptions: { ...metrics.readingOptions, firstLineIndent: false } }, false],
  ['notes', { annotationOptions: { mentionDisplay: 'bubble' } }, false],
  ['text scale', { textScale: 1.5 }, false],
  ['width', { width: 351 }, false],
] as const)('another %s lays out the same pages: %s', (_, change, same) => {
  expect(Metrics.equals(metrics, { ...metrics, ...change })).toBe(same)
})

describe('for the language of a chapter', () => {
  it.each([
    ['zh-TW', 'ltr', 'justify'],
    ['ko', 'ltr', 'justify'],
    ['ja', 'ltr', 'start'],
    ['en', 'ltr', 'start'],
    ['ar', 'rtl', 'start'],
    ['th', 'ltr', 'start'],
  ])('%s runs %s and is set %s', (tag, textDirection, textAlign) => {
    expect(Metrics.forLocale(metrics, tag)).toMatchObject({ textDirection, textAlign })
  })

  it('stay as they are when nothing changes', () => {
    expect([null, '', '  '].map((tag) => Metrics.forLocale(metrics, tag) === metrics)).toEqual([true, true, true])
    const chinese = Metrics.forLocale(metrics, 'zh')
    expect(Metrics.forLocale(chinese, 'zh-Hans')).toBe(chinese)
  })
})

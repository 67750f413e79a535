import { expect, it } from 'vitest'
import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { applyReaderRetranslations, readerRetranslationRangeOf } from './retranslated-chapter'

const chapter = ReaderChapterResponse({
  chapter_id: 'c',
  locale: 'en',
  mode: 'translation',
  projection: { projection_id: 'p', source_version: 2 },
  paragraphs: ['one', 'two', 'three', 'four'].map((body, index) => ({
    paragraph_id: body,
    paragraph_index: index,
    body,
    start_offset: index * 10,
    end_offset: index * 10 + body.length,
  })),
})
const choice = (variantId: string, paragraphStart: number, ...paragraphs: string[]) => ({
  variantId,
  paragraphStart,
  paragraphEnd: paragraphStart + paragraphs.length - 1,
  paragraphs,
})
const shown = (variants: Parameters<typeof applyReaderRetranslations>[1], from = chapter) =>
  applyReaderRetranslations(from, variants).paragraphs.map(({ body, startOffset }) => `${body} ${startOffset}`)

it('puts chosen texts in and moves what follows; of two that meet, the first counts', () => {
  const selections = [choice('a', 1, 'second', 'third'), choice('b', 2, 'other', 'other'), choice('c', 3, '4', '5')]
  const variants = { sourceVersion: 2, selections }
  const overlaid = applyReaderRetranslations(chapter, variants)
  expect(shown(variants)).toEqual(['one 0', 'second 10', 'third 23', 'four 33'])
  expect(shown({ sourceVersion: 2, selections: [] }, overlaid)).toEqual(shown(null))
  expect(applyReaderRetranslations(chapter, { ...variants, sourceVersion: 1 })).toBe(chapter)
})

it('translates as many paragraphs of a selection as can be', () => {
  const spans = [0, 1, 2, 3].map((paragraphIndex) => ({ paragraphIndex, start: 0, end: 3 }))
  expect(readerRetranslationRangeOf(chapter, spans, 3)).toMatchObject({ paragraphEnd: 2, isCut: true })
  expect(readerRetranslationRangeOf(chapter, spans, 4)).toMatchObject({ paragraphEnd: 3, isCut: false })
  expect(readerRetranslationRangeOf({ ...chapter, mode: 'source' }, spans, 4)).toBeNull()
})

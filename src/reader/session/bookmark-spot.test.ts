import { expect, it } from 'vitest'
import { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { resolveReaderBookmark } from './bookmark-spot'

const first = 'Nobody came.'
const chapterOf = (body: string, locale = 'en') =>
  ReaderChapterResponse({
    locale,
    paragraphs: [first, body].map((text, index) => ({ paragraph_id: `p${index}`, paragraph_index: index, body: text })),
  })
const position = ReaderBookmarkPosition({
  paragraph_id: 'p1',
  paragraph_index: 1,
  offset: 14,
  text_prefix: 'The lamp is. ',
  text_suffix: 'Then it rained',
  source_locale: 'en',
})

it.each([
  ['the same text', chapterOf('“The lamp is. Then it rained.”'), [1, 14]],
  ['a text with more before them', chapterOf('Yes. “The lamp is. Then it rained.”'), [1, 19]],
  ['a text without them', chapterOf('It rained.'), [1, 0]],
  ['another language', chapterOf('“The lamp is. Then it rained.”', 'fr'), [1, 0]],
])('finds the words of a bookmark again in %s', (_, chapter, expected) => {
  const { paragraphIndex, charStart } = resolveReaderBookmark(chapter, position)!
  expect([paragraphIndex, charStart]).toEqual(expected)
})

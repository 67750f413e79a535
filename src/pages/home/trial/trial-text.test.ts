import { expect, it } from 'vitest'
import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { trialChapterOf } from './trial-text'

const textsOf = (paragraphs: readonly object[]) =>
  trialChapterOf(ReaderChapterResponse({ paragraphs })).paragraphs.map(({ body }) => body)

it.each([
  [[{ body: 'Title', role: 'heading' }, { body: 'Dawn.' }], ['Dawn.']],
  [[{ body: 'Title', role: 'heading' }], ['Title']],
  [
    [{ body: '&NBSP;a' }, { body: '&nbspa' }],
    ['a', '&nbspa'],
  ],
  [[{ body: '[IMG]x\ny[/img]' }, { body: 'One\n \n\nTwo\nThree' }], ['One\nTwo\nThree']],
])('makes of %o the plain text %o', (paragraphs, texts) => {
  expect(textsOf(paragraphs.map((paragraph, paragraph_index) => ({ ...paragraph, paragraph_index })))).toEqual(texts)
})

it('keeps marks on their words, and drops those whose words are gone', () => {
  const place = (paragraph_index: number, start_offset: number, end_offset: number) => ({
    paragraph_index,
    start_offset,
    end_offset,
  })
  const chapter = ReaderChapterResponse({
    paragraphs: [
      { paragraph_index: 0, body: '  The river' },
      { paragraph_index: 1, body: 'a&nbsp; b' },
    ],
    term_marks: [place(0, 6, 11), place(1, 0, 4), place(0, 6, 99)].map((mark) => ({ ...mark, surface_text: 'x' })),
    footnotes: [{ footnote_no: 1, body: 'Note', ...place(1, 0, 4) }],
  })
  const { termMarks, footnotes, paragraphs } = trialChapterOf(chapter)
  expect(termMarks.map((mark) => paragraphs[0]!.body.slice(mark.startOffset, mark.endOffset))).toEqual(['river'])
  expect(footnotes).toMatchObject([{ footnoteNo: 1, startOffset: null }])
})

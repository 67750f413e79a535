import { expect, it } from 'vitest'
import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { readerExplainRecords } from '../../../api/reader/explain-record'
import { readerExplainMarksOf } from './explain-marks'

it('marks an explained passage in every paragraph that it reaches over', () => {
  const paragraphs = ['The lamp was out.', 'It rained.', 'Nobody came.', 'Morning.']
  const chapter = ReaderChapterResponse({
    chapter_id: 'c1',
    paragraphs: paragraphs.map((body, paragraph_index) => ({ paragraph_index, body })),
  })
  const place = { paragraph_start: 0, paragraph_end: 2, start_offset: 4, end_offset: 6 }
  const records = readerExplainRecords({ items: [{ request_id: 'r1', explanation: 'A dark night', ...place }] })
  const marks = readerExplainMarksOf(chapter, records)
  const marked = marks.map(({ paragraphIndex, start, end }) => paragraphs[paragraphIndex]!.slice(start, end))
  expect(marked).toEqual(['lamp was out.', 'It rained.', 'Nobody'])
})

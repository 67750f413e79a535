/*
 * Pages a chapter that opens with pictures of a given height and reads back what the first page
 * granted to the header image and to the first picture. The cases go from ample room to none.
 */
import { expect, it } from 'vitest'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { ReaderPaginator } from './reader-paginator'
import { linesOfText, testChapter, testMetrics } from './test-chapter'

const sha256 = '1'.repeat(64)
const front = { block_kind: 'paragraph', source_layout: { role: 'chapter_front' } }
const heading = { displayNumber: 3, title: 'One', headerImage: 'https://example.com/a.jpg', imageHeight: 0 }

/** The height of the header image, and that of the first of the pictures that open the chapter. */
function planned(pictures: number, pictureHeight: number, changes: Partial<typeof heading> = {}) {
  const metrics = testMetrics({ width: 360, firstPageHeight: 600, pageHeight: 600 })
  const opening = Array.from({ length: pictures }, () => ({ body: `![](varnel-epub:${sha256})`, format: front }))
  const illustrations = [{ sha256, width: 360, height: pictureHeight }]
  const chapter = testChapter([...opening, linesOfText(9)], { illustrations })
  const [page] = ReaderPaginator.paginate(
    { ...chapter, heading: { ...heading, ...changes } },
    metrics,
    fixedAdvanceLayout,
  )
  const [first] = page!.paragraphs
  return [page!.heading?.imageHeight, first!.kind === 'illustration' ? Math.round(first!.illustrationHeight) : null]
}

it('gives the header image what heading, opening pictures and first lines leave', () => {
  expect(planned(0, 0)).toEqual([202.5, null])
  // About 397 is left for image and picture together, so a picture of 200 leaves 197.
  expect(planned(1, 200)).toEqual([197, 200])
  // Both give way: the image shrinks to half, the picture to what is left.
  expect(planned(1, 300)).toEqual([102, 295])
  // The image needs at least 102, half of 202.5 rounded up. With six tenths of so tall a picture
  // that exceeds the 397, so the image goes.
  expect(planned(1, 600)).toEqual([0, 471])
})

it('drops a heading that would be nothing but a picture without room', () => {
  // Without number, title and image the heading itself is gone, hence `undefined` and not 0.
  expect(planned(2, 600, { displayNumber: 0, title: '' })[0]).toBeUndefined()
})

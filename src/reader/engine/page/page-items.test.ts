import { expect, it } from 'vitest'
import { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'
import { readerPageItems } from './page-items'

const paragraph = (paragraphIndex: number, changes: Partial<ReaderPageParagraph> = {}) =>
  ({ kind: 'text', paragraphIndex, start: 0, format: null, annotations: [], ...changes }) as ReaderPageParagraph
const format = (block_kind: string, role?: string) =>
  ReaderParagraphFormat({ block_kind, source_layout: role ? { role } : undefined })
const note = ReaderInlineAnnotation({ paragraph_index: 2, start_offset: 5 })

const page = (changes: Partial<ReaderTextPage>) =>
  ({
    paragraphs: [],
    heading: null,
    cards: [],
    commentBadges: [],
    footnotes: [],
    layoutSpec: { annotationOptions: { mentionDisplay: 'inlineCard' } },
    ...changes,
  }) as unknown as ReaderTextPage

const shown = (changes: Partial<ReaderTextPage>) =>
  readerPageItems(page(changes)).map(({ gap, content }) => `${gap} ${content.kind}`)

const heading = { displayNumber: 1, title: 'One', headerImage: null, imageHeight: 0 }
const front = paragraph(0, { format: format('author_matter', 'chapter_front') })

it('puts a chapter’s heading behind what the book prints before it', () => {
  const kinds = (paragraphs: readonly ReaderPageParagraph[]) =>
    readerPageItems(page({ heading, paragraphs })).map(({ content }) => content.kind)
  expect(kinds([paragraph(0)])).toEqual(['heading', 'paragraph'])
  expect(kinds([front, paragraph(1)])).toEqual(['paragraph', 'heading', 'paragraph'])
  expect(kinds([front])).toEqual(['paragraph', 'heading'])
})

it('keeps notes close to their paragraph, and verses to each other across them', () => {
  const verse = format('verse')
  const paragraphs = [
    paragraph(2, { format: verse, annotations: [note] }),
    paragraph(2, { start: 9, format: verse }),
    paragraph(3, { format: verse }),
    paragraph(4),
  ]
  expect(shown({ paragraphs })).toEqual(['0 paragraph', '8 note', '8 paragraph', '10 paragraph', '20 paragraph'])
  expect(shown({ cards: [note], paragraphs: [paragraph(2)] })).toEqual(['0 note', '8 paragraph'])
})

it('shows badges only behind a paragraph’s last piece, and those of a block below it', () => {
  const footnotes = [1, 2].map((paragraph_index) => ReaderFootnote({ paragraph_index }))
  const commentBadges = [{ paragraphId: 'p1', paragraphIndex: 1, commentCount: 3 }]
  const paragraphs = [paragraph(1), paragraph(1, { start: 9 }), paragraph(2, { kind: 'block' })]
  const items = readerPageItems(page({ paragraphs, footnotes, commentBadges })).map(({ content }) => content)
  expect(items).toMatchObject([
    { kind: 'paragraph', commentBadge: null, footnotes: [] },
    { kind: 'paragraph', commentBadge: commentBadges[0], footnotes: [footnotes[0]] },
    { kind: 'paragraph', footnotes: [] },
    { kind: 'footnotes', footnotes: [footnotes[1]] },
  ])
})

import { describe, expect, it } from 'vitest'
import { overlaidChapter, ReaderChapterResponse } from './chapter-response'

const paragraphs = [{ body: 'Dawn.', paragraph_index: 0 }]
const chapter = (json: object) => ReaderChapterResponse({ chapter_id: 'c1', paragraphs, ...json })

it.each([
  [{}, true],
  [{ entitlement: { access_status: 'trial' } }, true],
  [{ access_status: 'entitled' }, true],
  [{ access_status: 'entitled', entitlement: { access_status: 'entitled' } }, true],
  [{ access_status: 'entitled', entitlement: { access_status: 'trial' } }, false],
  [{ access_status: 'entitlement_required' }, false],
  [{ access_status: null }, false],
  [{ access_status: 'Entitled' }, false],
  [{ access_status: 'entitled', paragraphs: [] }, false],
])('%o is readable: %s', (json, readable) => {
  expect(chapter(json).isReadable).toBe(readable)
})

it.each([
  [
    { paragraph_index: 3, char_end_offset: null, char_offset: 5 },
    { paragraphIndex: 3, charEndOffset: null },
  ],
  [
    { paragraph_index: 3, char_offset: 5 },
    { paragraphIndex: 3, charEndOffset: 5 },
  ],
  [{ paragraph_index: 3, char_offset: -1 }, null],
  [{ paragraph_index: '3', char_offset: 5 }, null],
  [{ chapter_id: '', paragraph_index: 3 }, null],
])('a trial that ends at %o', (end, expected) => {
  const { trialEnd } = chapter({ trial_end: { chapter_id: 'c2', ...end } })
  expect(trialEnd).toEqual(expected && { chapterId: 'c2', ...expected })
})

it('goes on behind the trial only from an exact place', () => {
  const place = { chapter_id: 'c2', paragraph_index: 1, char_offset: 0, source_paragraph_length: 0 }
  expect(chapter({ next_anchor: place }).nextAnchor).toMatchObject({ charOffset: 0, sourceParagraphLength: null })
  expect(chapter({ next_anchor: { ...place, char_offset: 1.5 } }).nextAnchor).toBeNull()
})

it.each([
  ['https://cdn.example/a.png', 'https://cdn.example/a.png'],
  ['http://cdn.example/a.png', null],
  ['https://', null],
  ['https:a.png', null],
  ['https://me:secret@cdn.example/a.png', null],
  ['javascript:alert(1)//https://cdn.example', null],
])('takes the picture address %s as %s', (url, expected) => {
  expect(chapter({ header_image: { url } }).headerImageUrl).toBe(expected)
})

it('waits for a translation only while it has no text', () => {
  const queued = { projection_status: 'queued' }
  expect(chapter(queued).isProjecting).toBe(false)
  expect(chapter({ ...queued, paragraphs: [] }).isProjecting).toBe(true)
})

it('keeps only marks that point somewhere and have something to say', () => {
  const range = { paragraph_index: 0, start_offset: 0, end_offset: 4 }
  const { inlineAnnotations, termMarks } = chapter({
    inline_annotations: [range, { ...range, end_offset: undefined }, { ...range, start_offset: 4 }, 'text'],
    term_marks: [
      { ...range, surface_text: 'Dawn' },
      { ...range, surface_text: ' ', label: ' ' },
    ],
  })
  expect(inlineAnnotations).toHaveLength(1)
  expect(termMarks).toHaveLength(1)
})

describe('with a translation of the reader’s own choice laid over it', () => {
  const mark = (paragraph_index: number) => ({
    paragraph_index,
    start_offset: 0,
    end_offset: 2,
    surface_text: 'it',
    footnote_no: 1,
    body: 'A note.',
  })
  const base = chapter({ term_marks: [mark(1), mark(3)], footnotes: [mark(1), mark(2), mark(3)] })
  const selections = [{ variantId: 'v', paragraphStart: 1, paragraphEnd: 2, paragraphs: ['A', 'B'] }]
  const overlaid = overlaidChapter(base, {
    paragraphs: base.paragraphs,
    inlineAnnotations: [],
    retranslations: { base, selections },
  })

  it('loses the marks whose words are gone and keeps the footnotes with their paragraphs', () => {
    expect(overlaid.termMarks.map((term) => term.paragraphIndex)).toEqual([3])
    expect(overlaid.footnotes.map((note) => note.startOffset)).toEqual([null, null, 0])
  })
})

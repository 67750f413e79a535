import { describe, expect, it } from 'vitest'
import { readerParagraphs as read, rewrittenParagraph } from './chapter-paragraph'
import { ReaderParagraphFormat } from './paragraph-format'

const digest = (digit: string) => digit.repeat(64)
const picture = (alt: string, sha256: string) => `![${alt}](varnel-epub:${sha256})`
const one = (json: object) => read({ paragraphs: [json] })[0]

it('puts paragraphs in order and drops those with nothing to show', () => {
  const table = (rows: unknown) => ({ format: { block_kind: 'table', table: { rows } } })
  const list = read({
    paragraphs: [
      { body: 'c', paragraph_index: 5 },
      { body: 'a', paragraph_index: 2 },
      { body: '', paragraph_index: 3 },
      { paragraph_index: 4, ...table([['1']]) },
      { paragraph_index: 4, ...table([[]]) },
      { format: { block_kind: 'external_media_ref', link: { url: ' ' } } },
    ],
  })
  expect(list.map((paragraph) => paragraph.paragraphIndex)).toEqual([2, 4, 5])
})

it('falls back to the lines of the plain text', () => {
  const list = read({ body: 'a\n\n\nb\r\n c\n', paragraphs: [{ body: '' }] })
  expect(list.map(({ body, paragraphIndex }) => [paragraphIndex, body])).toEqual([
    [0, 'a'],
    [1, 'b'],
    [2, 'c'],
  ])
})

it.each([
  [{ start_offset: 0, end_offset: 2, kind: 'bold' }, true],
  [{ start_offset: 0, end_offset: 3, kind: 'bold' }, false],
  [{ start_offset: 1, end_offset: 1, kind: 'bold' }, false],
  [{ start_offset: 0, end_offset: 2, kind: ' ' }, false],
  [{ start_offset: 0, end_offset: 2, kind: 'ruby' }, false],
  [{ start_offset: 0, end_offset: 2, kind: 'ruby', ruby_text: 'egao' }, true],
])('an emoji of two units takes the style %o: %s', (style, valid) => {
  expect(one({ body: '😀', inline_styles: [style] })!.inlineStyles).toHaveLength(valid ? 1 : 0)
})

describe('pictures', () => {
  it.each([
    [`  ${picture(' Map ', digest('a'))}\n`, 'Map'],
    [picture('Map', digest('A')), null],
    [picture('Map', 'a'.repeat(63)), null],
    [`See ${picture('Map', digest('a'))}`, null],
    [picture('M]ap', digest('a')), null],
  ])('%j stands for a picture: %s', (body, alt) => {
    expect(one({ body })!.illustration?.alt ?? null).toBe(alt)
  })

  it('are known by the list that came along, or by their digest alone', () => {
    const illustrations = [
      { sha256: digest('a'), width: 8, height: 6, url: 'https://cdn.example/a.png' },
      { sha256: digest('c'), width: -8, height: 1e15 },
    ]
    const list = read({ illustrations, paragraphs: ['a', 'c', 'b'].map((it) => ({ body: picture('', digest(it)) })) })
    expect(list.map((paragraph) => paragraph.illustration)).toMatchObject([
      { width: 8, height: 6, url: 'https://cdn.example/a.png' },
      { width: 0, height: 0, url: null },
      { width: 0, height: 0, url: null },
    ])
  })

  it('stand among text in blocks that mix them', () => {
    const body = `A${picture('x', digest('1'))}${picture('y', digest('2'))}B`
    const { mediaRuns, illustration } = one({ body, format: { block_kind: 'media_group' } })!
    expect(mediaRuns.map((run) => run.image?.alt ?? run.text)).toEqual(['A', 'x', 'y', 'B'])
    expect(illustration).toBeNull()
  })
})

describe('another text in a paragraph', () => {
  const withFormat = (format: object) => one({ body: 'old', format })!
  const rewritten = (format: object) => rewrittenParagraph(withFormat(format), { body: 'new' }).format

  it('keeps what the block is and loses how its old text was arranged', () => {
    expect(rewritten({ block_kind: 'verse', source_layout: { level: 2 } })).toMatchObject({
      blockKind: 'verse',
      sourceLayout: null,
    })
    expect(rewritten({ block_kind: 'columns' })).toBeNull()
    expect(rewritten({ block_kind: 'verse', source_layout: { role: 'blank' } })).toBeNull()
    const same = withFormat({ block_kind: 'columns' })
    expect(rewrittenParagraph(same, { body: 'old', commentCount: 2 }).format).toBe(same.format)
  })
})

it.each([
  [{ block_kind: 'paragraph' }, false],
  [{ block_kind: 'rule' }, true],
  [{ block_kind: 'paragraph', source_layout: { hanging_indent: 1 } }, true],
  [{ block_kind: 'paragraph', source_layout: { first_indent: -1 } }, true],
  [{ block_kind: 'paragraph', source_layout: { first_indent: 1, line_indents: [] } }, false],
  [{ block_kind: 'paragraph', source_layout: { line_indents: [0] } }, true],
  [{ block_kind: 'internal_jump' }, false],
  [{ block_kind: 'internal_jump', link: { target_chapter_no: 0 } }, true],
  [{ block_kind: 'table', table: {} }, false],
])('%o is a block of its own: %s', (json, special) => {
  expect(ReaderParagraphFormat(json).isSpecialWidgetBlock).toBe(special)
})

import { describe, expect, it } from 'vitest'
import { type MarkdownBlock, markdownRuns, parseMarkdown } from './markdown-blocks'

const paragraph = (text: string): MarkdownBlock => ({ kind: 'paragraph', text })
const heading = (level: number, text: string): MarkdownBlock => ({ kind: 'heading', level, text })
const bullets = (...items: string[]): MarkdownBlock => ({ kind: 'list', ordered: false, start: 1, items })
const numbers = (start: number, ...items: string[]): MarkdownBlock => ({ kind: 'list', ordered: true, start, items })

it.each<[string, MarkdownBlock[]]>([
  ['Line one\r\n\r\n\nLine two\r\n', [paragraph('Line one'), paragraph('Line two')]],
  [' \n\t\n', []],
  ['    indented', [paragraph('indented')]],
  ['1. a\n2. b\n\n3. c', [numbers(1, 'a', 'b'), numbers(3, 'c')]],
  ['3) x\n9) y', [numbers(3, 'x', 'y')]],
  ['007. x\n- b', [numbers(7, 'x'), bullets('b')]],
  ['1234567890. x', [paragraph('1234567890. x')]],
  ['- a\n* b\n+ c', [bullets('a', 'b', 'c')]],
  ['-a\n- - -', [paragraph('-a'), bullets('- -')]],
  ['---\n***\n_____\n--', [{ kind: 'rule' }, { kind: 'rule' }, { kind: 'rule' }, paragraph('--')]],
  ['#x\n####### x\n# ', [paragraph('#x'), paragraph('####### x'), paragraph('#')]],
  ['###   Title  \n# Title #', [heading(3, 'Title'), heading(1, 'Title #')]],
  ['> a\n>\n>b\nc', [{ kind: 'quote', lines: ['a', '', 'b'] }, paragraph('c')]],
  ['![Cover](cover.png)', [{ kind: 'image', alt: 'Cover', url: 'cover.png', sourceLine: '![Cover](cover.png)' }]],
  ['![a](b c)\nsee ![a](b)', [paragraph('![a](b c)'), paragraph('see ![a](b)')]],
])('reads %j', (source, blocks) => expect(parseMarkdown(source)).toEqual(blocks))

it.each(['#', '-', '1.', '>'])('reads a long line after %s at once, whatever separates its parts', (mark) => {
  expect(parseMarkdown(`${mark} ${' '.repeat(400_000)}\u2028end`)).toHaveLength(1)
})

describe('markdownRuns', () => {
  const written = (text: string) =>
    markdownRuns(text).map((run) => (run.style === 'plain' ? run.text : `${run.style}:${run.text}`))

  it.each([
    ['**bold** and *em* and `code`', ['bold:bold', ' and ', 'emphasis:em', ' and ', 'code:code']],
    ['**unclosed', ['**unclosed']],
    ['a * b * c', ['a ', 'emphasis: b ', ' c']],
    ['**a *b* c**', ['bold:a *b* c']],
  ])('reads %j', (text, runs) => expect(written(text)).toEqual(runs))
})

import { expect, it } from 'vitest'
import { readBookFile } from './book-file'
import { readPage } from './read-page'
import { dot, testEpub } from './test-epub'

it('reads chapters, notes, pictures and the cover of an EPUB', () => {
  const { chapters, cover, ...book } = readBookFile('epub', testEpub())
  expect(book).toMatchObject({ title: 'The Lighthouse', author: 'Mara & Finn', locale: 'en' })
  expect(chapters.map(({ title }) => title)).toEqual(['Of lamps', 'Of boats'])
  expect(chapters[0]!.body).toBe(`The lamp burns1 all night.\n\n![A lamp](varnel-epub:${cover!.sha256})`)
  expect(chapters[0]!.footnotes).toEqual([
    { paragraph_index: 0, marker: '1', start_offset: 14, end_offset: 15, body: 'With oil.' },
  ])
  expect(cover).toMatchObject({ bytes: dot, width: 1, height: 1 })
})

it('leaves formulas and accents in their sentence', () => {
  const page = '<p>Caf&eacute;: <math><mi>a</mi><mo>=</mo><mi>b</mi></math>.</p>'
  expect(readPage('one.xhtml', page, () => null).paragraphs).toEqual(['Café: a=b.'])
})

it('finds chapters in a plain text by their headings', () => {
  const { chapters, isCut } = readBookFile('txt', Buffer.from('序\n\n第一章 雨\n下雨了。\n停了。\n\n# Two\n\nDry.'))
  expect(isCut).toBe(false)
  expect(chapters.map(({ title, body }) => [title, body])).toEqual([
    ['', '序'],
    ['第一章 雨', '下雨了。\n\n停了。'],
    ['Two', 'Dry.'],
  ])
})

it('cuts a text without chapters between two paragraphs', () => {
  const paragraph = 'So it went on. '.repeat(200).trim()
  const { chapters, isCut } = readBookFile('txt', Buffer.from(Array(5).fill(paragraph).join('\n\n')))
  expect([isCut, chapters.length]).toEqual([true, 3])
  expect(chapters.map(({ body }) => body).join('\n\n')).toBe(Array(5).fill(paragraph).join('\n\n'))
})

it.each([
  ['txt', Buffer.from([0xb5, 0xda, 0xd2, 0xbb, 0xd5, 0xc2]), 'import_encoding_unsupported'],
  ['txt', Buffer.from('\n \n'), 'import_no_chapters'],
  ['epub', Buffer.from('This is no archive.'), 'epub_invalid'],
])('refuses a %s of %j', (format, file, fault) => {
  expect(() => readBookFile(format, file)).toThrow(fault)
})

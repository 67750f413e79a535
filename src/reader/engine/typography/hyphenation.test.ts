import { beforeAll, expect, it } from 'vitest'
import { readerParagraphs } from '../../../api/reader/chapter/chapter-paragraph'
import { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import { loadReaderHyphenation, readerHyphenateSource } from './hyphenation'

const span = (start_offset: number, end_offset: number, kind: string, value?: string) =>
  ReaderInlineStyleSpan({ start_offset, end_offset, kind, value })

const hyphenated = (body: string, language: string, ...others: readonly ReaderInlineStyleSpan[]) => {
  const breaks = readerHyphenateSource(body, [span(0, body.length, 'language', language), ...others], 0)
  return ReaderDiscretionaryBreaks.applyTo(breaks, body).replaceAll('\u00ad', '-')
}

beforeAll(() => {
  const json = {
    body: 'ab',
    inline_styles: ['fr', 'es'].map((value) => ({ start_offset: 0, end_offset: 2, kind: 'language', value })),
  }
  return loadReaderHyphenation(readerParagraphs({ paragraphs: [json] }))
})

it.each([
  ['fr', 'hyphénation', 'hy-phé-na-tion'],
  ['fr', 'aujourd’hui', 'au-jour-d’hui'],
  ['fr', "aujourd'hui", "au-jour-d'hui"],
  ['fr', 'l’homme', 'l’homme'],
  ['fr-CA', 'HYPHÉNATION', 'HY-PHÉ-NA-TION'],
  ['fr', 'hyphe\u0301nation', 'hyphe\u0301nation'],
  ['fr', 'hyphénation\u202f: non', 'hyphénation\u202f: non'],
  ['es', 'electricidad', 'elec-tri-ci-dad'],
  ['ES_mx', 'La universidad', 'La uni-ver-si-dad'],
  ['es', 'casa', 'casa'],
  ['pt', 'universidade', 'universidade'],
])('breaks %s "%s" as "%s"', (language, word, expected) => {
  expect(hyphenated(word, language)).toBe(expected)
})

it('leaves words alone that something else is drawn on, or that are only partly in the language', () => {
  const body = 'universidad universidad'
  expect(hyphenated(body, 'es', span(3, 5, 'no_break'))).toBe('universidad uni-ver-si-dad')
  expect(readerHyphenateSource('universidad', [span(0, 6, 'language', 'es')], 0)).toEqual([])
  expect(readerHyphenateSource('universidad', [], 0)).toEqual([])
})

it('breaks German words that no line has room for', () => {
  const body = 'Das Donaudampfschiff der Donaudampfschifffahrtsgesellschaft'
  const breaks = readerHyphenateSource(body, [], 0, 20)
  expect(ReaderDiscretionaryBreaks.applyTo(breaks, body).replaceAll('\u00ad', '-')).toBe(
    'Das Donaudampfschiff der Do-nau-dampf-schiff-fahrts-ge-sell-schaft',
  )
})

it('counts in the text that is drawn, behind an indent', () => {
  const language = [span(0, 14, 'language', 'es')]
  expect(readerHyphenateSource('La universidad', language, 0)).toEqual([6, 10, 13])
  expect(readerHyphenateSource('La universidad', language, 2)).toEqual([8, 12, 15])
})

import { describe, expect, it } from 'vitest'
import { ReaderHighlight } from '../../api/reader/highlight'
import { placePendingReaderHighlight, placeReaderHighlight, readerHighlightSegments } from './place-highlight'

const paragraph = (body: string, contentHash: string | null = null) => ({
  paragraphId: 'p',
  paragraphIndex: 0,
  body,
  contentHash,
})

/** A highlight of a part of a text, as the server keeps it. */
function marked(before: string, quote: string, behind: string, hash: string | null = null) {
  const json = { selection_start_offset: before.length, selection_end_offset: before.length + quote.length }
  const around = { text_prefix: before, text_suffix: behind, paragraph_content_hash: hash }
  return ReaderHighlight({ ...json, ...around, selected_text: quote })
}

describe('a highlight in a changed text', () => {
  const short = marked('the ', 'cat', ' sat down')
  it.each([
    ['stays where its words still are', short, 'the cat sat up', 'active 4-7'],
    ['stays in an unchanged paragraph whatever it quotes', marked('a', 'b', 'c', 'h'), 'xyz', 'active 1-2'],
    ['follows its words', short, 'then the cat sat down', 'relocated 9-12'],
    ['follows the words that stand among the same others', short, 'a cat; the cat sat down', 'relocated 11-14'],
    ['is lost among equals', marked('', 'aa', ''), 'baaa', 'orphaned 0-0'],
    ['is lost with its words', short, 'the dog sat down', 'orphaned 0-0'],
  ])('%s', (_, highlight, body, place) => {
    const { status, start, end } = placeReaderHighlight(highlight, paragraph(body, 'h'))
    expect(`${status} ${start}-${end}`).toBe(place)
  })

  it.each([
    ['by the few words next to it', marked('long ago the ', 'cat', ' sat down'), 'ago the cat sat', 'relocated 8-11'],
    ['not by three letters alone', marked('x', 'cat', 'y'), 'the cat sat', 'orphaned 0-0'],
    ['by a longer quote alone', marked('x', 'cats', 'y'), 'the cats sat', 'relocated 4-8'],
  ])('is found after the server changed the text: %s', (_, highlight, body, place) => {
    const { status, start, end } = placePendingReaderHighlight(highlight, paragraph(body))
    expect(`${status} ${start}-${end}`).toBe(place)
  })
})

it('cuts a selection into paragraphs, without blanks at its ends and never through a character', () => {
  const body = `${'🌙'.repeat(40)} one two\u3000`
  const spans = [
    { paragraphIndex: 0, start: 80, end: 84 },
    { paragraphIndex: 0, start: 86, end: 89 },
    { paragraphIndex: 7, start: 0, end: 3 },
  ]
  const [segment, ...others] = readerHighlightSegments([paragraph(body)], spans)
  expect(others).toEqual([])
  expect(segment).toMatchObject({ text: 'one two', start: 81, end: 88, textSuffix: '\u3000' })
  expect(segment?.textPrefix).toBe(`${'🌙'.repeat(31)} `)
  expect(readerHighlightSegments([paragraph(' \n')], [{ paragraphIndex: 0, start: 0, end: 2 }])).toEqual([])
})

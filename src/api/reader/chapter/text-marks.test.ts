/*
 * Checks which footnotes are kept, in what order, and which marker they show.
 */
import { expect, it } from 'vitest'
import { ReaderFootnote, readerFootnotes } from './text-marks'

const note = (paragraph_index: unknown, footnote_no: number, body = 'Text') => ({ paragraph_index, footnote_no, body })
const read = (...footnotes: unknown[]) => readerFootnotes({ footnotes }).map((it) => [it.paragraphIndex, it.footnoteNo])

it('come in reading order, without those that have no place, number or text', () => {
  expect(read(note(1, 2), note(1, 1), note(0, 5))).toEqual([
    [0, 5],
    [1, 1],
    [1, 2],
  ])
  // A null paragraph index drops the note, but the text 'first' reads as 0 and so places its note
  // in paragraph 0.
  expect(read(note(null, 1), note(0, 0), note(0, 1, ' '), null, note('first', 3))).toEqual([[0, 3]])
})

it('show their own marker, or else their number', () => {
  // The blanks around the star are trimmed; an empty marker gives way to the number 12.
  const markers = [' * ', ''].map((marker) => ReaderFootnote({ ...note(0, 12), marker }))
  expect(markers.map(({ displayMarker }) => displayMarker)).toEqual(['*', '12'])
})

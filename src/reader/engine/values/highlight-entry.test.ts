import { expect, it } from 'vitest'
import { ReaderHighlight } from '../../../api/reader/highlight'
import { readerHighlightEntriesOf } from './highlight-entry'

const highlight = (highlight_id: string, chapter_id: string, paragraph_index: number, more: object = {}) =>
  ReaderHighlight({ highlight_id, chapter_id, paragraph_index, selected_text: highlight_id, ...more })
const entries = (...highlights: ReaderHighlight[]) =>
  readerHighlightEntriesOf(
    highlights,
    (id) => `Chapter ${id}`,
    (id) => (id === '' ? null : Number(id)),
  )

it('lists what one selection marked as one, with its first note', () => {
  const group = { group_id: 'g' }
  const [entry, ...others] = entries(
    highlight('second', '1', 8, { ...group, note_body: 'Why?' }),
    highlight('first', '1', 7, { ...group, note_body: ' ' }),
  )
  expect(others).toEqual([])
  expect(entry).toMatchObject({ text: 'first\nsecond', note: 'Why?', chapterLabel: 'Chapter 1' })
  expect(entry!.highlight.highlightId).toBe('first')
})

it('follows the book, with what has no place in it at the end', () => {
  const list = entries(
    highlight('lost', '', 0),
    highlight('e', '5', 0),
    highlight('b', '2', 4, { selection_start_offset: 9 }),
    highlight('a', '2', 4, { selection_start_offset: 3 }),
    highlight('0', '0', 9),
  )
  expect(list.map((entry) => entry.text)).toEqual(['0', 'a', 'b', 'e', 'lost'])
})

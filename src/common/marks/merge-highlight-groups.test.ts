import { expect, it } from 'vitest'
import { ReaderHighlight } from '../../api/reader/highlight'
import { mergeHighlightGroups } from './merge-highlight-groups'

const highlight = (highlight_id: string, paragraph_index: number, more = {}) =>
  ReaderHighlight({ highlight_id, paragraph_index, selected_text: highlight_id, ...more })

it('makes one entry of a group, in the order of the text, and leaves the others alone', () => {
  const merged = mergeHighlightGroups([
    highlight('x', 0),
    highlight('a', 3, { group_id: 'g', created_at: '2026-02-03T00:00:00Z' }),
    highlight('y', 0),
    highlight('b', 1, {
      group_id: 'g',
      selection_start_offset: 5,
      note_body: ' hm ',
      created_at: '2026-02-01T00:00:00Z',
    }),
    highlight('c', 1, { group_id: 'g', selection_start_offset: 2, note_body: ' ' }),
  ])
  expect(merged.map(({ highlightId, selectedText }) => [highlightId, selectedText])).toEqual([
    ['x', 'x'],
    ['a', 'c\nb\na'],
    ['y', 'y'],
  ])
  expect(merged[1]).toMatchObject({ noteBody: ' hm ', createdAt: new Date('2026-02-01T00:00:00Z') })
})

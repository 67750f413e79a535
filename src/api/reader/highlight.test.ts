/*
 * Pins how a highlight is read from an answer, when it counts as deleted, whom it belongs to, and
 * which keys a change sends.
 */
import { expect, it } from 'vitest'
import { ReaderHighlight, ReaderHighlightUpdateRequest, readerHighlightIn } from './highlight'

it('takes what an answer repeats outside the record as newer', () => {
  const answer = { highlight: { highlight_id: 'h1', note_body: 'old' }, note_body: 'new' }
  expect(readerHighlightIn(answer)).toMatchObject({ highlightId: 'h1', noteBody: 'new' })
})

// Only the exact spelling 'orphaned' and a boolean false have an effect; anything else here falls
// back to an active, available highlight.
it.each([
  [{ anchor_status: 'ORPHANED' }, { anchorStatus: 'active' }],
  [{ anchor_status: 'orphaned' }, { anchorStatus: 'orphaned' }],
  [{ available: false }, { available: false }],
  [{ available: 'false' }, { available: true }],
])('reads %o as %o', (json, expected) => {
  expect(ReaderHighlight(json)).toMatchObject(expected)
})

// Either the exact status or a deletion time is enough, even if the status still says active.
it.each([
  [{ status: 'Deleted' }, false],
  [{ status: 'deleted' }, true],
  [{ status: 'active', deleted_at: '2024-05-01T00:00:00Z' }, true],
])('%o is deleted: %s', (json, deleted) => {
  expect(ReaderHighlight(json).isDeleted).toBe(deleted)
})

it('belongs to a work, or to a book of the reader’s own', () => {
  // With both ids present the personal book wins, and its prefix keeps the key apart from that of
  // a work.
  const owners = [{ work_id: 'w' }, { work_id: 'w', personal_book_id: 'b7' }].map(ReaderHighlight)
  expect(owners.map(({ ownerKey }) => ownerKey)).toEqual(['w', 'personal|b7'])
})

// A start offset without its end sends nothing. An empty note and an offset of 0 are real values
// and are sent, whereas null is left out.
it.each([
  [{ selectionStartOffset: 2 }, {}],
  [{ noteBody: '' }, { note_body: '' }],
  [
    { selectionEndOffset: 4, selectionStartOffset: 0, projectionId: null, anchorStatus: 'relocated' },
    { selection_start_offset: 0, selection_end_offset: 4, anchor_status: 'relocated' },
  ],
] as const)('sends the change %o as %o', (change, json) => {
  expect(ReaderHighlightUpdateRequest.toJson(change)).toEqual(json)
})

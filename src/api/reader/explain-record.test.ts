/*
 * Checks which explanations are kept, by changing one valid passage at a time.
 */
import { expect, it } from 'vitest'
import { readerExplainRecords } from './explain-record'

const passage = {
  request_id: 'r',
  explanation: 'Why',
  paragraph_start: 3,
  paragraph_end: 3,
  start_offset: 5,
  end_offset: 6,
}

// Offsets are compared only within one paragraph: ending at 0 is fine once the passage ends in
// paragraph 4.
it.each([
  [{}, true],
  [{ end_offset: 5 }, false],
  [{ paragraph_end: 4, end_offset: 0 }, true],
  [{ paragraph_end: 2 }, false],
  [{ paragraph_start: '3' }, true],
  [{ explanation: ' ' }, false],
  [{ request_id: null }, false],
])('an explanation with %o counts: %s', (change, valid) => {
  expect(readerExplainRecords({ items: [{ ...passage, ...change }] })).toHaveLength(valid ? 1 : 0)
})

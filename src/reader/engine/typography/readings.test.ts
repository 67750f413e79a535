import { expect, it } from 'vitest'
import { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { fixedAdvanceLayout } from '../layout/fixed-advance-layout'
import { readerReadingRoom } from './readings'

const surroundings = {
  paragraphStyle: { fontSize: 100 },
  direction: 'ltr',
  textScale: 1,
  layout: fixedAdvanceLayout,
} as const

/** Characters 100 wide, below readings whose letters are 48 wide. */
function roomIn(text: string, readings: Readonly<Record<string, string>>) {
  const spans = Object.entries(readings).map(([base, ruby_text]) => {
    const start_offset = text.indexOf(base)
    return ReaderInlineStyleSpan({
      start_offset,
      end_offset: start_offset + base.length,
      kind: 'ruby',
      ruby_text,
    })
  })
  const room = readerReadingRoom(text, spans, surroundings)
  return room && [...room.before, ...room.after].map(([offset, width]) => [offset, Math.round(width)])
}

it.each([
  ['short readings', '山川', { 山: 'やま', 川: 'かわ' }, [[1, 8]]],
  ['readings with room between them', '光の志', { 光: 'ひかり', 志: 'こころ' }, []],
  ['readings that are too near', '光志', { 光: 'ひかり', 志: 'こころ' }, [[1, 56]]],
  [
    'a reading that would cover its neighbours',
    '掌だ',
    { 掌: 'てのひらてのひら' },
    [
      [0, 94],
      [1, 94],
    ],
  ],
  ['no readings', '山川', {}, null],
])('keeps room beside characters for %s', (_, text, readings, room) => {
  expect(roomIn(text, readings as unknown as Record<string, string>)).toEqual(room)
})

import { expect, it } from 'vitest'
import { ReaderDiscretionaryBreaks as Breaks } from './discretionary-breaks'

const breaks = [6, 10, 13]
const source = 'La universidad'
const display = 'La uni\u00adver\u00adsi\u00addad'

it('leads from the source to what is drawn and back', () => {
  expect(Breaks.applyTo(breaks, source)).toBe(display)
  expect(Breaks.sourceText(breaks, display, 0, display.length)).toBe(source)
  expect(Breaks.sourceText(breaks, display, 4, 11)).toBe('niver')
  for (let offset = 0; offset < source.length; offset++) {
    const drawn = Breaks.displayOffset(breaks, offset)
    expect(display[drawn]).toBe(source[offset])
    expect(Breaks.sourceOffset(breaks, drawn)).toBe(offset)
  }
  expect(Breaks.displayOffset(breaks, 14)).toBe(17)
  expect(Breaks.sourceOffset(breaks, 10)).toBe(9)
  expect([9, 10, 11].map((offset) => Breaks.contains(breaks, offset))).toEqual([false, true, false])
})

it('gives a piece of the text its own breaks', () => {
  expect(Breaks.slice(breaks, 7, 14)).toEqual([3, 6])
  expect(Breaks.slice(breaks, 0, 6)).toBe(Breaks.none)
})

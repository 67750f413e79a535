import { expect, it } from 'vitest'
import { readerMarkPath } from './mark-path'

const box = { left: 10, right: 40, top: 0, bottom: 30, letterTop: 4, letterBottom: 24 }

it('keeps the line of a mark between the letters and the next line', () => {
  const lineAt = (letterBottom: number) => readerMarkPath('term', [{ ...box, letterBottom }], 16)
  expect(lineAt(20)).toBe('M10 23.5H40')
  // These letters reach into the next line, their mark doesn't.
  expect(lineAt(40)).toBe('M10 28.5H40')
})

it('swings as often as fits, and ends where the words end', () => {
  const path = readerMarkPath('ownExplain', [box], 16)
  expect(path).toMatch(/^M10 27\.5(q1\.5 -?2 3 0){10}$/)
  expect(readerMarkPath('ownExplain', [{ ...box, right: 10.5 }], 16)).toMatch(/^M10 [\d.]+q[^q]+$/)
})

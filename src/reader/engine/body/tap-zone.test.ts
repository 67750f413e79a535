import { expect, it } from 'vitest'
import { readerTapZone } from './tap-zone'

it.each([
  [119, 'ltr', 'previous'],
  [119, 'rtl', 'next'],
  [120, 'ltr', 'chrome'],
  [240, 'ltr', 'chrome'],
  [241, 'ltr', 'next'],
  [241, 'rtl', 'previous'],
] as const)('finds what a tap at %i of 360 asks for in %s text', (x, direction, zone) => {
  expect(readerTapZone(x, 360, direction)).toBe(zone)
})

import { expect, it } from 'vitest'
import { typefaceWeights } from './typeface'

/** A file with one table, which tells of one axis along which its letters change. */
function typeface(table: string, axis: string): Uint8Array<ArrayBuffer> {
  const file = new Uint8Array(64)
  const view = new DataView(file.buffer)
  const write = (offset: number, text: string) => file.set(new TextEncoder().encode(text), offset)
  view.setUint16(4, 1)
  write(12, table)
  view.setUint32(20, 28)
  for (const [place, value] of [16, 0, 1, 20].entries()) view.setUint16(32 + 2 * place, value)
  write(44, axis)
  for (const [place, value] of [200, 400, 900].entries()) view.setInt32(48 + 4 * place, value << 16)
  return file
}

it.each([
  ['many weights', typeface('fvar', 'wght'), '200 900'],
  ['many widths', typeface('fvar', 'wdth'), 'normal'],
  ['one weight', typeface('glyf', 'wght'), 'normal'],
  ['a table that lies outside of it', typeface('fvar', 'wght').slice(0, 30), 'normal'],
])('knows the weights of a file with %s', (_, file, weights) => expect(typefaceWeights(file)).toBe(weights))

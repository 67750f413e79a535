import { expect, it } from 'vitest'
import { decodeText } from './decode-text'

it.each([
  ['UTF-8', [0xef, 0xbb, 0xbf, 0xe9, 0x9b, 0xa8], 'en', '雨'],
  ['UTF-16', [0xff, 0xfe, 0xe8, 0x96], 'en', '雨'],
  ['its country’s own letters', [0xd3, 0xea], 'zhHans', '雨'],
])('reads a text in %s', (_, bytes, language, words) => {
  expect(decodeText(Uint8Array.from(bytes), language)).toBe(words)
})

import { expect, it } from 'vitest'
import { shareTokenIn } from './share-token'

const [code, other] = ['Ab-_'.repeat(10).concat('xyz'), '0'.repeat(43)]

it.each([
  [`Let’s read “#1” together: https://varnel.example/shared-book#${code} :)`, code],
  [`  ${code}\n`, code],
  [`${other} ${code}`, code],
  [`https://varnel.example/shared-book#${code.slice(1)} `, code.slice(1)],
])('finds the code in what a friend has sent (%#)', (text, expected) => expect(shareTokenIn(text)).toBe(expected))

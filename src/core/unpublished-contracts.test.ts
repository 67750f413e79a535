import { expect, it } from 'vitest'
import { isRollingTestEnvironment } from './unpublished-contracts'

it.each([
  ['https://beta.test.example', true],
  [`https://${'a'.repeat(31)}.test.example`, true],
  [`https://${'a'.repeat(32)}.test.example`, false],
  ['https://Beta.test.example', false],
  ['https://a.b.test.example', false],
  ['https://beta.test.example/', false],
  ['https://beta-test.example', false],
  ['http://beta.test.example', false],
])('%s is a test origin: %s', (origin, expected) =>
  expect(isRollingTestEnvironment(origin, 'test.example')).toBe(expected),
)

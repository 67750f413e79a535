import { expect, it } from 'vitest'
import { canToggleCommentSource, projectedLocale } from './projected-locale'

it('shows a translation’s language only once it is ready', () => {
  expect([projectedLocale('ready', 'en', 'ja'), projectedLocale('pending', 'en', 'ja')]).toEqual(['en', 'ja'])
})

it.each([
  ['Hello', null, 'こんにちは', true],
  ['Hello', 'ready', ' Hello ', false],
  ['Hello', 'ready', null, false],
  ['Hello', 'pending', 'こんにちは', false],
])('%s (%s) from %s offers its source: %s', (body, status, source, expected) => {
  expect(canToggleCommentSource(body, status, source)).toBe(expected)
})

import { expect, it } from 'vitest'
import { newIdempotencyKey, newUuidIdempotencyKey } from './idempotency-key'

it('makes keys that a header and a path can carry', () => {
  const keys = Array.from({ length: 200 }, newIdempotencyKey)
  expect(keys.every((key) => /^[\w-]{24}$/.test(key))).toBe(true)
  expect(new Set(keys).size).toBe(200)
  expect(newUuidIdempotencyKey()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)
})

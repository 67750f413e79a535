import { expect, it } from 'vitest'
import { CollectionGenerationRun } from './collection-generation-api'

it.each([
  [0, 250],
  [1500, 1500],
  [60_000, 30_000],
  ['1500', null],
  [undefined, null],
])('asked to wait %j ms, waits %j', (poll_after_ms, wait) => {
  expect(CollectionGenerationRun({ poll_after_ms }).pollAfterMs).toBe(wait)
})

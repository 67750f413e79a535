import { expect, it } from 'vitest'
import { resolveReaderProgressTarget } from './progress-target'

it.each([
  [10, 5, 0.25, { index: 2, fraction: 0.5 }],
  [10, 5, 0.55, { index: 5, fraction: 0.5 }],
  [10, 5, 0.6, { index: 5, fraction: 1 }],
  [10, 5, 0.9, { index: 5, fraction: 1 }],
  [10, -1, 0.9, { index: 0, fraction: 1 }],
  [0, 0, 0.5, { index: 0, fraction: 0 }],
])('of %i chapters with %i as the last in reach, %f leads to %o', (count, last, ratio, target) => {
  const { index, fraction } = resolveReaderProgressTarget(count, last, ratio)
  expect({ index, fraction: Math.round(fraction * 1e6) / 1e6 }).toEqual(target)
})

import { expect, it } from 'vitest'
import { readerProgressPercentLabel } from './progress-corner'

it.each([
  [0, '0.0%'],
  [0.4567, '45.6%'],
  [0.9999, '99.9%'],
  [1, '100.0%'],
  [-1, '0.0%'],
  [2, '100.0%'],
])('%s is written as %s', (ratio, label) => expect(readerProgressPercentLabel(ratio)).toBe(label))

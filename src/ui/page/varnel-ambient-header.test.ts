import { expect, it } from 'vitest'
import { washOf } from './varnel-ambient-header'

it.each([
  ['a vivid colour', [255, 0, 0], 'hsl(0 60% 62%)'],
  ['a pale one, which stays', [229, 204, 204], 'hsl(0 32.46'],
  ['a grey', [40, 40, 40], 'hsl(0 0% 62%)'],
] as const)('washes %s', (_what, color, wash) => expect(washOf(color).startsWith(wash)).toBe(true))

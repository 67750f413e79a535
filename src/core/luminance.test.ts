import { expect, it } from 'vitest'
import { isLightColor } from './luminance'

it.each([
  ['#fbe3c8', true],
  ['#c28a1e', false],
  ['#2b2620', false],
])('%s wants dark text: %s', (color, isLight) => expect(isLightColor(color)).toBe(isLight))

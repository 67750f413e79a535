import { expect, it } from 'vitest'
import { wantsDarkText } from './luminance'

it.each([
  ['#fbe3c8', true],
  ['#c28a1e', true],
  ['#8e3f16', false],
  ['#2b2620', false],
])('%s wants dark text: %s', (color, isDark) => expect(wantsDarkText(color)).toBe(isDark))

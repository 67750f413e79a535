import { expect, it } from 'vitest'
import { hasLetter } from './device-letters'

it('knows letters that the device has from those that it lacks', () => {
  // The last is no letter yet, and in no face.
  expect([...'aЯ\u0378'].map(hasLetter)).toEqual([true, true, false])
})

import { expect, it, vi } from 'vitest'
import { hasLetter } from './device-letters'

it('knows letters from the box for missing ones also where that is as wide, as in Chinese faces', () => {
  const measureText = (text: string) => ({ width: 100, actualBoundingBoxAscent: text === '中' ? 81 : 71 })
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => ({ measureText }) }) })
  expect([...'中\u0378'].map(hasLetter)).toEqual([true, false])
})

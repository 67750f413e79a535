import { describe, expect, it } from 'vitest'
import { VarnelTypographyLocale } from './typography-locale'

const { resolveTag, directionOfTag } = VarnelTypographyLocale

describe('VarnelTypographyLocale', () => {
  it.each([
    ['en', 'VarnelSerifLatin', 'latin', 'ltr'],
    ['ru', 'VarnelSerifEbGaramond', 'latin', 'ltr'],
    ['zh-Hans-HK', 'VarnelSerifSc', 'cjk', 'ltr'],
    ['zh-Hant-CN', 'VarnelSerifTc', 'cjk', 'ltr'],
    ['ja', 'VarnelSerifJa', 'cjk', 'ltr'],
    ['th', 'VarnelSerifTh', 'complex', 'ltr'],
    ['ar_EG', 'VarnelSerifAr', 'complex', 'rtl'],
    ['constructor', 'VarnelSerifLatin', 'latin', 'ltr'],
  ])('sets %s in %s, with %s lines, %s', (tag, serifFamily, lineHeightClass, direction) =>
    expect(resolveTag(tag)).toMatchObject({ serifFamily, lineHeightClass, direction }),
  )

  it('knows nothing of a text without a language', () => {
    expect([directionOfTag(' '), directionOfTag(undefined), directionOfTag('fa')]).toEqual([
      undefined,
      undefined,
      'rtl',
    ])
  })
})

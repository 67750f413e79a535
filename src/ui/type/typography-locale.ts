import { VarnelLocaleTag } from '../../text/locale-tag'
import type { SerifFace } from './serif-faces'

export type VarnelTypographyLineHeightClass = 'latin' | 'cjk' | 'complex'

/** How a language is set: its serif face and those behind it, how open the lines are, which way they run. */
export interface VarnelTypographyLocale {
  readonly tag: string
  /** For `lang` attributes; browsers pick the forms of Chinese characters by it. */
  readonly locale: string
  readonly serifFamily: SerifFace
  readonly fallback: readonly SerifFace[]
  readonly lineHeightClass: VarnelTypographyLineHeightClass
  readonly direction: 'ltr' | 'rtl'
}

type Choice = Pick<VarnelTypographyLocale, 'serifFamily' | 'lineHeightClass'> & Partial<VarnelTypographyLocale>

const usualFallback: readonly SerifFace[] = [
  'VarnelSerifLatin',
  'VarnelSerifSc',
  'VarnelSerifTc',
  'VarnelSerifJa',
  'VarnelSerifKo',
]

const simplified: Choice = {
  serifFamily: 'VarnelSerifSc',
  fallback: ['VarnelSerifTc', 'VarnelSerifJa', 'VarnelSerifKo', 'VarnelSerifLatin'],
  lineHeightClass: 'cjk',
}
const traditional: Choice = {
  serifFamily: 'VarnelSerifTc',
  fallback: ['VarnelSerifSc', 'VarnelSerifJa', 'VarnelSerifKo', 'VarnelSerifLatin'],
  lineHeightClass: 'cjk',
}
const otherwise: Choice = {
  serifFamily: 'VarnelSerifLatin',
  fallback: ['VarnelSerifEbGaramond', 'VarnelSerifSc', 'VarnelSerifTc'],
  lineHeightClass: 'latin',
}
const garamond: Choice = { serifFamily: 'VarnelSerifEbGaramond', lineHeightClass: 'latin' }

const choices: Readonly<Record<string, Choice>> = {
  ja: { serifFamily: 'VarnelSerifJa', lineHeightClass: 'cjk' },
  ko: { serifFamily: 'VarnelSerifKo', lineHeightClass: 'cjk' },
  vi: garamond,
  ru: garamond,
  el: garamond,
  th: { serifFamily: 'VarnelSerifTh', lineHeightClass: 'complex' },
  ar: { serifFamily: 'VarnelSerifAr', lineHeightClass: 'complex', direction: 'rtl' },
  fa: { serifFamily: 'VarnelSerifFa', lineHeightClass: 'complex', direction: 'rtl' },
  he: { serifFamily: 'VarnelSerifHe', lineHeightClass: 'complex', direction: 'rtl' },
  hi: { serifFamily: 'VarnelSerifHi', lineHeightClass: 'complex' },
  my: { serifFamily: 'VarnelSerifMy', lineHeightClass: 'complex' },
  km: { serifFamily: 'VarnelSerifKm', lineHeightClass: 'complex' },
  lo: { serifFamily: 'VarnelSerifLo', lineHeightClass: 'complex' },
}

function choiceFor(tag: VarnelLocaleTag): Choice {
  if (tag.language === 'zh') return VarnelLocaleTag.isTraditionalChinese(tag) ? traditional : simplified
  return Object.hasOwn(choices, tag.language) ? choices[tag.language]! : otherwise
}

const isBlank = (tag: string | null | undefined): tag is null | undefined | '' => !tag?.trim()

export const VarnelTypographyLocale = {
  resolveTag(raw: string): VarnelTypographyLocale {
    const tag = VarnelLocaleTag.parse(raw)
    return {
      tag: tag.tag,
      locale: VarnelLocaleTag.toLocale(tag),
      fallback: usualFallback,
      direction: 'ltr',
      ...choiceFor(tag),
    }
  },

  directionOfTag: (tag: string | null | undefined): 'ltr' | 'rtl' | undefined =>
    isBlank(tag) ? undefined : VarnelTypographyLocale.resolveTag(tag).direction,

  /** The first choice first. */
  serifFaces: ({ serifFamily, fallback }: VarnelTypographyLocale): readonly SerifFace[] => [serifFamily, ...fallback],
}

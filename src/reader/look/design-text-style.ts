import { VarnelTypographyLocale } from '../../ui/type/typography-locale'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { readerSerifFamilies } from './reading-text-style'
import type { TextStyle } from './text-style'

type Weight = 400 | 500 | 700

const uiSizes = {
  text4: { fontSize: 14, lineHeight: 18 / 14 },
  text5: { fontSize: 12, lineHeight: 16 / 12 },
  text6: { fontSize: 10, lineHeight: 1.4 },
} as const

const serifSizes = {
  text1: { fontSize: 36, lineHeights: { latin: 1.1, cjk: 1.2, complex: 1.35 } },
  text2: { fontSize: 20, lineHeights: { latin: 1.25, cjk: 1.4, complex: 1.55 } },
  text5: { fontSize: 12, lineHeights: { latin: 1.4, cjk: 1.5, complex: 1.65 } },
} as const

/** The design system's type scale for text that a page reserves room for: `uiTextStyle('text5', 500)`. */
export const uiTextStyle = (size: keyof typeof uiSizes, fontWeight: Weight): TextStyle => ({
  ...uiSizes[size],
  fontWeight,
  fontFamily: 'var(--ui-face)',
  locale: VarnelTypographyState.locale.value.locale,
})

/** The same for the serif scale. Words of a book are set in the face of their own language: the interface's may lack it. */
export function serifTextStyle(size: keyof typeof serifSizes, fontWeight: Weight, textLocale?: string): TextStyle {
  const language = textLocale ? VarnelTypographyLocale.resolveTag(textLocale) : VarnelTypographyState.locale.value
  const { fontSize, lineHeights } = serifSizes[size]
  return {
    fontSize,
    lineHeight: lineHeights[language.lineHeightClass],
    fontWeight,
    fontFamily: textLocale ? readerSerifFamilies(language) : VarnelTypographyState.serifFamily.value,
    locale: language.locale,
  }
}

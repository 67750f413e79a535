import { VarnelLocaleTag } from '../../text/locale-tag'
import { serifFaces } from '../../ui/type/serif-faces'
import { type VarnelTypographyLineHeightClass, VarnelTypographyLocale } from '../../ui/type/typography-locale'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { type ReaderReadingOptions, readerLineSpacingFactors } from './reading-options'
import type { TextStyle } from './text-style'

const lineHeights: Readonly<Record<VarnelTypographyLineHeightClass, number>> = { latin: 1.6, cjk: 1.8, complex: 1.95 }

/** Letters of these languages reach so far up and down that lines any closer would run into each other. */
const tallScripts: ReadonlySet<string> = new Set(['my', 'km'])

/** The serif faces of a language, as a style names them. */
export const readerSerifFamilies = (locale: VarnelTypographyLocale): string =>
  [...VarnelTypographyLocale.serifFaces(locale).map((face) => `"${serifFaces[face].family}"`), 'serif'].join(', ')

/**
 * The style of chapter text. Its face is that of the text's own language; how open the lines are follows the interface
 * language, whatever the face, unless the text's letters need more. `downloadedFamily` is the face that the reader fetched
 * and chose, where it is at hand.
 */
export function readerTextStyle(
  options: ReaderReadingOptions,
  localeTag: string | null,
  downloadedFamily: string | null = null,
): TextStyle {
  const interfaceLocale = VarnelTypographyState.locale.value
  const locale = localeTag?.trim() ? VarnelTypographyLocale.resolveTag(localeTag) : interfaceLocale
  const isTall = tallScripts.has(VarnelLocaleTag.parse(locale.tag).language)
  const lineHeight = lineHeights[isTall ? 'complex' : interfaceLocale.lineHeightClass]
  const families = options.fontFamily === 'serif' ? readerSerifFamilies(locale) : 'var(--device-face)'
  return {
    fontSize: options.fontSize,
    lineHeight: lineHeight * readerLineSpacingFactors[options.lineSpacing],
    fontFamily: downloadedFamily === null ? families : `"${downloadedFamily}", ${families}`,
    fontWeight: 400,
    locale: locale.locale,
    color: 'var(--reader-text-primary)',
  }
}

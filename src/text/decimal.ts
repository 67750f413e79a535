import { VarnelLocaleTag } from './locale-tag'

/** The figures are those of counts, whatever a language writes by itself. */
export function figuresLocale(localeTag: string): string {
  const { language, region } = VarnelLocaleTag.parse(localeTag)
  return `${region ? `${language}-${region}` : language}-u-nu-latn`
}

/** A number with the decimal mark of the language: 4.5, 4,5. */
export const decimal = (localeTag: string, value: number, digits = 1, { isFixed = true } = {}): string =>
  // Not every browser knows Burmese, Khmer and Lao. It would take the device's language for them.
  new Intl.NumberFormat([figuresLocale(localeTag), 'en'], {
    minimumFractionDigits: isFixed ? digits : 0,
    maximumFractionDigits: digits,
    useGrouping: false,
  }).format(value)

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

/** A whole number with its thousands apart from five figures on: 1904, 28,775, 28.775. */
export const wholeNumber = (localeTag: string, value: number): string =>
  value < 10_000
    ? String(value)
    : new Intl.NumberFormat([figuresLocale(localeTag), 'en'], { maximumFractionDigits: 0 }).format(value)

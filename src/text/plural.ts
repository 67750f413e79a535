/*
 * Picks the plural category of a count from a table of rules by language. The tag is parsed first,
 * so script and region play no part, and a language outside the table counts just 1 as `one`.
 */
import { VarnelLocaleTag } from './locale-tag'

export type VarnelPluralCategory = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other'

type Rule = (n: number) => VarnelPluralCategory

const never: Rule = () => 'other'
const oneForNoneToo: Rule = (n) => (n <= 1 ? 'one' : 'other')
const oneOnly: Rule = (n) => (n === 1 ? 'one' : 'other')

const russian: Rule = (n) => {
  const [ones, tens] = [n % 10, n % 100]
  if (ones === 1 && tens !== 11) return 'one'
  // 22 is `few`, but 112 has `tens` 12 and so is `many`.
  return ones >= 2 && ones <= 4 && (tens < 12 || tens > 14) ? 'few' : 'many'
}

const arabic: Rule = (n) => {
  if (n === 0) return 'zero'
  if (n === 1) return 'one'
  if (n === 2) return 'two'
  const tens = n % 100
  // The last two digits decide: 103 is `few`, 111 `many`, 102 `other`.
  if (tens >= 3 && tens <= 10) return 'few'
  return tens >= 11 ? 'many' : 'other'
}

const rules: ReadonlyMap<string, Rule> = new Map([
  ...['zh', 'ja', 'ko', 'th', 'vi', 'id', 'ms', 'fil', 'my', 'km', 'lo'].map((it) => [it, never] as const),
  ...['fr', 'pt', 'hi', 'fa'].map((it) => [it, oneForNoneToo] as const),
  ['ru', russian],
  ['ar', arabic],
])

/**
 * Our own table instead of `Intl.PluralRules`: the catalogues are written for these categories, and phones differ in
 * the rules they know.
 */
export const VarnelPlural = {
  // The rules expect no sign: -1 counts as 1.
  categoryOf: (localeTag: string, count: number): VarnelPluralCategory =>
    (rules.get(VarnelLocaleTag.parse(localeTag).language) ?? oneOnly)(Math.abs(count)),
}

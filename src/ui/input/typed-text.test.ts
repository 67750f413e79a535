import { expect, it } from 'vitest'
import { keptOfTyped, type TypingRules } from './typed-text'

const family = '👨‍👩‍👧'

/** The bar stands for the caret. */
function type(typed: string, previous: string, rules: TypingRules) {
  const caret = typed.indexOf('|')
  const kept = keptOfTyped({ text: typed.replace('|', ''), caret }, previous, rules)
  return `${kept.text.slice(0, kept.caret)}|${kept.text.slice(kept.caret)}`
}

it.each<[string, string, string, TypingRules, string]>([
  ['counts an emoji once', '😀😀|', '😀', { maxInputLength: 2 }, '😀😀|'],
  ['refuses what comes after the last', '😀😀😀|', '😀😀', { maxInputLength: 2 }, '😀😀|'],
  ['keeps the tail when the middle overflows', 'ab12345|yz', 'abyz', { maxInputLength: 6 }, 'ab12|yz'],
  ['never cuts through a joined emoji', `a${family}|`, 'a', { maxInputLength: 3 }, 'a|'],
  ['lets a text that was too long shrink, not grow', 'abcd|', 'abc', { maxInputLength: 2 }, 'abc|'],
  ['drops all but digits', '1a٢-2|3 4', '134', { digitsOnly: true }, '12|34'],
])('%s', (_, typed, previous, rules, kept) => expect(type(typed, previous, rules)).toBe(kept))

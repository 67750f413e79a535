import { compactCount } from './compact-count'
import { wholeNumber } from './decimal'
import type { TextValues, VarnelTextCatalog } from './text-catalog'

type Value = string | number

interface Compact<N extends string> {
  readonly name: N
  readonly compact: true
}

interface Fixed {
  readonly name: string
  readonly value: Value
}

/** A name in braces in the text, and who fills it: the caller, the caller with a count, or the group itself. */
export type Placeholder = string | Compact<string> | Fixed

/** A count that is written short from a thousand on. */
export const compact = <const N extends string>(name: N): Compact<N> => ({ name, compact: true })

/** A value that is the same on every call. */
export const fixed = (name: string, value: Value): Fixed => ({ name, value })

/** What the caller gives: numbers for counts, texts or numbers for the rest. */
export type ValuesFor<P extends Placeholder> = {
  readonly [N in Extract<P, string> | Extract<P, Compact<string>>['name']]: N extends Extract<P, string>
    ? Value
    : number
}

export const placeholderName = (placeholder: Placeholder) =>
  typeof placeholder === 'string' ? placeholder : placeholder.name

export const isFixed = (placeholder: Placeholder): placeholder is Fixed =>
  typeof placeholder === 'object' && 'value' in placeholder

/** What picks the plural form: a count that is written short is one of thousands, whatever its last figure. */
export const countedAs = (counter: Placeholder | undefined, count: number) =>
  typeof counter === 'object' && 'compact' in counter && count >= 1000 ? 1000 : count

export function writtenValues(
  catalog: VarnelTextCatalog,
  placeholders: readonly Placeholder[],
  given: Readonly<Record<string, Value>>,
): TextValues {
  const written = (placeholder: Placeholder) => {
    if (isFixed(placeholder)) return placeholder.value
    const value = given[placeholderName(placeholder)]!
    if (typeof placeholder !== 'string') return compactCount(catalog, Number(value))
    return Number.isInteger(value) ? wholeNumber(catalog.localeTag, Number(value)) : value
  }
  return Object.fromEntries(placeholders.map((it) => [placeholderName(it), written(it)]))
}

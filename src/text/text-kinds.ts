import { countedAs, isFixed, type Placeholder, placeholderName, type ValuesFor, writtenValues } from './placeholders'
import type { VarnelTextCatalog } from './text-catalog'

/** What a catalogue must hold for a member of a group. */
export interface WantedText {
  /** Ends in `*` where a catalogue may hold as many texts as it likes. */
  readonly key: string
  readonly placeholders: readonly string[]
  /** The placeholder of the count that picks the plural form; null for a text with one form. */
  readonly countedBy: string | undefined | null
}

/** How a member of a group reads its text. `Read` is the member's type: a text, or a function that makes one. */
export interface TextKind<Read> {
  /** Where the text lies below the group, when that is not the member's name. */
  readonly path?: string
  readonly read: (catalog: VarnelTextCatalog, key: string) => Read
  readonly wanted: (key: string) => readonly WantedText[]
}

export const plain: TextKind<string> = {
  read: (catalog, key) => catalog.text(key),
  wanted: (key) => [{ key, placeholders: [], countedBy: null }],
}

type Formatted<P extends Placeholder> = keyof ValuesFor<P> extends never ? string : (values: ValuesFor<P>) => string

/** A text with placeholders: `format('chapter', 'title')` reads as `text.label({ chapter: 3, title })`. */
export function format<const P extends readonly Placeholder[]>(...placeholders: P): TextKind<Formatted<P[number]>> {
  const read = (catalog: VarnelTextCatalog, key: string) => {
    const filled = (values: Readonly<Record<string, string | number>>) =>
      catalog.format(key, writtenValues(catalog, placeholders, values))
    return (placeholders.every(isFixed) ? filled({}) : filled) as Formatted<P[number]>
  }
  return { read, wanted: (key) => [{ key, placeholders: placeholders.map(placeholderName), countedBy: null }] }
}

type Counted<P extends Placeholder> = keyof ValuesFor<P> extends never
  ? (count: number) => string
  : (count: number, values: ValuesFor<P>) => string

/**
 * A text with a form for each plural: `plural('count', 'curator')` reads as `text.books(12, { curator })`. The first
 * placeholder shows the count; without any the number stands elsewhere.
 */
export function plural<const P extends readonly Placeholder[]>(
  counter?: Placeholder,
  ...others: P
): TextKind<Counted<P[number]>> {
  const placeholders = counter === undefined ? [] : [counter, ...others]
  const countedBy = counter === undefined ? undefined : placeholderName(counter)
  return {
    read: (catalog, key) =>
      ((count: number, values: Readonly<Record<string, string | number>> = {}) =>
        catalog.plural(
          key,
          countedAs(counter, count),
          writtenValues(catalog, placeholders, countedBy === undefined ? values : { [countedBy]: count, ...values }),
        )) as Counted<P[number]>,
    wanted: (key) => [{ key, placeholders: placeholders.map(placeholderName), countedBy }],
  }
}

/**
 * The same for a count among the text's values, the first of them: `counted('amount')` reads as
 * `text.unlock({ amount: 12 })`.
 */
export function counted<const P extends readonly [Placeholder, ...Placeholder[]]>(
  ...placeholders: P
): TextKind<(values: ValuesFor<P[number]>) => string> {
  const name = placeholderName(placeholders[0])
  return {
    read: (catalog, key) => (values: Readonly<Record<string, string | number>>) =>
      catalog.plural(
        key,
        countedAs(placeholders[0], Number(values[name])),
        writtenValues(catalog, placeholders, values),
      ),
    wanted: (key) => [{ key, placeholders: placeholders.map(placeholderName), countedBy: name }],
  }
}

/** Another group that the same screen always shows as well. */
export const group = <Group>(type: new (catalog: VarnelTextCatalog) => Group): TextKind<Group> => ({
  read: (catalog) => new type(catalog),
  wanted: () => [],
})

/** Names the place of a text below the group where it differs from the member's name. */
export function at(path: string): TextKind<string>
export function at<Read>(path: string, kind: TextKind<Read>): TextKind<Read>
export function at(path: string, kind: TextKind<unknown> = plain): TextKind<unknown> {
  return { ...kind, path }
}

// What the server sends is declared once; the type and the reader follow from the declaration:
//
//     export const Follower = model(
//       { userId: text('user_id'), isFollowed: flag('is_followed'), role: word('role', ['author', 'reader'], 'reader') },
//       { isAuthor: ({ role }) => role === 'author' },
//     )
//     export interface Follower extends ModelOf<typeof Follower> {}
//
// A field is a function of the answer's map, so that a strict or odd one can be written in place.

import {
  type Json,
  jsonBool,
  jsonDateTime,
  jsonDouble,
  jsonDoubleOrNull,
  jsonInt,
  jsonIntOrNull,
  jsonList,
  jsonMap,
  jsonObjectOrNull,
  jsonString,
  jsonStringList,
  jsonStringOrNull,
  jsonTrimmed,
  jsonTrimmedOrNull,
  jsonTrimmedStringList,
} from './json'

export type Field<T> = (map: Json) => T

type Fields = Readonly<Record<string, Field<unknown>>>

type ValuesOf<F extends Fields> = { readonly [Name in keyof F]: F[Name] extends Field<infer Value> ? Value : never }

type Derivations<V, D> = { readonly [Name in keyof D]: (value: V) => D[Name] }

/** Reads a map of the server into a plain value that can be spread, compared, stored and sent to a worker. */
export interface Model<Value, Own = Value> {
  (map: Json): Value
  /** A copy with some fields changed; what is derived from them follows. */
  with(value: Value, changes: Partial<Own>): Value
}

export type ModelOf<M> = M extends (map: Json) => infer Value ? Value : never

export function model<F extends Fields>(fields: F): Model<ValuesOf<F>>
export function model<F extends Fields, D extends Readonly<Record<string, unknown>>>(
  fields: F,
  derived: Derivations<ValuesOf<F>, D>,
): Model<ValuesOf<F> & Readonly<D>, ValuesOf<F>>
export function model<F extends Fields, D extends Readonly<Record<string, unknown>>>(
  fields: F,
  derived?: Derivations<ValuesOf<F>, D>,
): Model<ValuesOf<F> & Readonly<D>, ValuesOf<F>> {
  type Own = ValuesOf<F>
  const complete = (own: Own): Own & Readonly<D> => {
    if (!derived) return own as Own & Readonly<D>
    const more = Object.entries(derived).map(([name, derive]) => [name, (derive as (value: Own) => unknown)(own)])
    return { ...own, ...Object.fromEntries(more) }
  }
  const read = (map: Json) =>
    complete(Object.fromEntries(Object.entries(fields).map(([name, field]) => [name, field(map)])) as Own)
  return Object.assign(read, {
    with: (value: Own & Readonly<D>, changes: Partial<Own>) => complete({ ...value, ...changes }),
  })
}

const field =
  <T>(read: (map: Json, key: string) => T) =>
  (key: string): Field<T> =>
  (map) =>
    read(map, key)

export const text = field(jsonString)
export const textOrNull = field(jsonStringOrNull)
export const trimmed = field(jsonTrimmed)
export const trimmedOrNull = field(jsonTrimmedOrNull)
export const texts = field(jsonStringList)
export const trimmedTexts = field(jsonTrimmedStringList)
export const int = field(jsonInt)
export const intOrNull = field(jsonIntOrNull)
export const double = field(jsonDouble)
export const doubleOrNull = field(jsonDoubleOrNull)
export const date = field(jsonDateTime)
/** Yes only for the value true itself. */
export const flag = field((map, key) => map[key] === true)
/** Yes for true and for the text "true". */
export const looseFlag = field(jsonBool)

type Words<Word extends string> = readonly Word[] | Readonly<Record<string, Word>>

/** One of the server's words; the fallback for a word that this client doesn't know. */
export const word =
  <const Word extends string, const Fallback extends Word | null>(
    key: string,
    words: Words<Word>,
    fallback: Fallback,
  ): Field<Word | Fallback> =>
  (map) =>
    Object.values(words).find((known) => known === map[key]) ?? fallback

/** The same for words that some servers write with capitals or blanks around them. */
export const looseWord = <const Word extends string, const Fallback extends Word | null>(
  key: string,
  words: Words<Word>,
  fallback: Fallback,
): Field<Word | Fallback> => {
  const read = word(key, words, fallback)
  return (map) => read({ [key]: jsonTrimmed(map, key).toLowerCase() })
}

/** An item for each element; one that is no object is read as an empty map. */
export const list =
  <T>(key: string, item: Field<T>): Field<readonly T[]> =>
  (map) =>
    jsonList(map, key, item)

export const objectOrNull =
  <T>(key: string, read: Field<T>): Field<T | null> =>
  (map) =>
    jsonObjectOrNull(map, key, read)

/** For an object whose fields have their own answers to what is missing. */
export const object =
  <T>(key: string, read: Field<T>): Field<T> =>
  (map) =>
    read(jsonMap(map, key))

/** One page of a long list. */
export interface Page<T> {
  readonly items: readonly T[]
  /** What to ask for the next page with; null on the last. */
  readonly nextCursor: string | null
}

/** The fields of a page: `model({ ...pageOf(Follower), total: int('total') })`. */
export const pageOf = <T>(item: Field<T>) => ({ items: list('items', item), nextCursor: textOrNull('next_cursor') })

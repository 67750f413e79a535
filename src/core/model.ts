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
  isJsonObject,
  type Json,
  jsonDateTime,
  jsonDouble,
  jsonDoubleOrNull,
  jsonInt,
  jsonIntOrNull,
  jsonList,
  jsonMap,
  jsonString,
  jsonStringList,
  jsonStringOrNull,
  jsonTrimmed,
  jsonTrimmedOrNull,
  jsonTrimmedStringList,
} from './json'

export type Field<T> = (map: Json) => T

type Fields<Values> = { readonly [Name in keyof Values]: Field<Values[Name]> }

type Derivations<Values, Derived> = { readonly [Name in keyof Derived]: (values: Values) => Derived[Name] }

/** Reads a map of the server into a plain value that can be spread, compared, stored and sent to a worker. */
export interface Model<Value, Own = Value> {
  (map: Json): Value
  /** A copy with some fields changed; what is derived from them follows. */
  with(value: Value, changes: Partial<Own>): Value
}

export type ModelOf<M> = M extends (map: Json) => infer Value ? Value : never

export function model<Own extends object>(fields: Fields<Own>): Model<Readonly<Own>>
export function model<Own extends object, Derived extends object>(
  fields: Fields<Own>,
  derived: Derivations<NoInfer<Readonly<Own>>, Derived>,
): Model<Readonly<Own> & Readonly<Derived>, Readonly<Own>>
export function model<Own extends object, Derived extends object>(
  fields: Fields<Own>,
  derived?: Derivations<Own, Derived>,
): Model<Own & Derived, Own> {
  const readers = Object.entries<Field<unknown>>(fields)
  const derivations = Object.entries<(own: Own) => unknown>(derived ?? {})
  // Filled one by one: a chapter has thousands of these values, and is on the screen only once all are read.
  const complete = (value: Record<string, unknown>) => {
    for (const [name, derive] of derivations) value[name] = derive(value as Own)
    return value as Own & Derived
  }
  const read = (map: Json) => {
    const value: Record<string, unknown> = {}
    for (const [name, readField] of readers) value[name] = readField(map)
    return complete(value)
  }
  return Object.assign(read, {
    with: (value: Own & Derived, changes: Partial<Own>) => complete({ ...value, ...changes }),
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
export const int =
  (key: string, fallback = 0): Field<number> =>
  (map) =>
    jsonIntOrNull(map, key) ?? fallback
/** What lies outside is read as the nearest bound. */
export const intWithin =
  (key: string, least: number, most: number): Field<number> =>
  (map) =>
    Math.min(Math.max(jsonInt(map, key), least), most)
export const intOrNull = field(jsonIntOrNull)
export const double = field(jsonDouble)
export const doubleOrNull = field(jsonDoubleOrNull)
export const date = field(jsonDateTime)
/** Yes only for the value true itself. */
export const flag = field((map, key) => map[key] === true)
/** No only for the value false itself. */
export const unlessFalse = field((map, key) => map[key] !== false)
/** Yes for true and for the text "true" in any case. */
export const looseFlag = field((map, key) => jsonString(map, key).toLowerCase() === 'true')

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

/** An item for each element that is wanted; one that is no object is read as an empty map. */
export const list =
  <T>(key: string, item: Field<T>, isWanted?: (item: NoInfer<T>) => boolean): Field<readonly T[]> =>
  (map) => {
    const items = jsonList(map, key, item)
    return isWanted ? items.filter((value) => isWanted(value)) : items
  }

/** The same, but elements that are no objects are left out. */
export const objects =
  <T>(key: string, item: Field<T>): Field<readonly T[]> =>
  (map) => {
    const value = map[key]
    return Array.isArray(value) ? value.filter(isJsonObject).map((element) => item(element)) : []
  }

/** Null for what is no object, and for one that isn't wanted. */
export const objectOrNull =
  <T>(key: string, read: Field<T>, isWanted?: (value: NoInfer<T>) => boolean): Field<T | null> =>
  (map) => {
    const json = map[key]
    if (!isJsonObject(json)) return null
    const value = read(json)
    return isWanted && !isWanted(value) ? null : value
  }

/** For an object whose fields know themselves what to be when they are missing. */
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
export const pageOf = <T>(item: Field<T>, isWanted?: (item: NoInfer<T>) => boolean) => ({
  items: list('items', item, isWanted),
  nextCursor: trimmedOrNull('next_cursor'),
})

// Lenient readers of server and stored JSON. A model never fails because a field is missing or a number came as text:
// each reader has a fixed answer for what it cannot read.

import { parseIsoDate } from './iso-date'

export type Json = Readonly<Record<string, unknown>>

/** Whether a JSON value is an object: neither a list nor null. */
export const isJsonObject = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The object itself, or an empty one for anything else. With a key: the object in that field. */
export function jsonMap(json: unknown, key?: string): Json {
  const value = key === undefined ? json : jsonMap(json)[key]
  return isJsonObject(value) ? value : {}
}

/** The entries that say something, for a request that leaves out the others. */
export const withoutNulls = (map: Json): Json =>
  Object.fromEntries(Object.entries(map).filter(([, value]) => value !== null && value !== undefined))

/** A value's text form; absent values have none. */
export function jsonText(value: unknown): string | null {
  if (value === undefined || value === null) return null
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

export const jsonString = (map: Json, key: string): string => jsonText(map[key]) ?? ''

export const jsonStringOrNull = (map: Json, key: string): string | null => jsonText(map[key]) || null

export const jsonTrimmed = (map: Json, key: string): string => jsonString(map, key).trim()

export const jsonTrimmedOrNull = (map: Json, key: string): string | null => jsonText(map[key])?.trim() || null

export const jsonInt = (map: Json, key: string): number => jsonIntOrNull(map, key) ?? 0

export function jsonIntOrNull(map: Json, key: string): number | null {
  const value = map[key]
  if (typeof value === 'number') return Number.isFinite(value) ? withoutNegativeZero(Math.trunc(value)) : null
  const [, sign, digits] = /^\s*([+-]?)(0x[0-9a-f]+|\d+)\s*$/i.exec(jsonText(value) ?? '') ?? []
  const size = Number(digits)
  // A text of hundreds of digits is no number either.
  return Number.isFinite(size) ? withoutNegativeZero(sign === '-' ? -size : size) : null
}

export const jsonDouble = (map: Json, key: string): number => jsonDoubleOrNull(map, key) ?? 0

export function jsonDoubleOrNull(map: Json, key: string): number | null {
  const value = map[key]
  if (typeof value === 'number') return value
  const text = jsonText(value)?.trim() ?? ''
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(text) ? Number(text) : null
}

export const jsonDateTime = (map: Json, key: string): Date | null => parseIsoDate(jsonString(map, key))

/** One item per element; an element that is no object reaches the parser as an empty map. */
export function jsonList<T>(map: Json, key: string, parse: (item: Json) => T): readonly T[] {
  const value = map[key]
  return Array.isArray(value) ? value.map((item) => parse(jsonMap(item))) : []
}

/** The text form of each element, without the empty ones. */
export function jsonStringList(map: Json, key: string): readonly string[] {
  const value = map[key]
  return Array.isArray(value) ? value.map((item) => jsonText(item) ?? '').filter((text) => text !== '') : []
}

export const jsonTrimmedStringList = (map: Json, key: string): readonly string[] =>
  jsonStringList(map, key)
    .map((text) => text.trim())
    .filter((text) => text !== '')

const withoutNegativeZero = (value: number) => (value === 0 ? 0 : value)

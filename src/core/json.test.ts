import { describe, expect, it } from 'vitest'
import { parseIsoDate } from './iso-date'
import * as json from './json'

describe('JSON readers', () => {
  const read = (reader: (map: json.Json, key: string) => unknown, value: unknown) => reader({ value }, 'value')

  it.each([
    [json.jsonString, 12, '12'],
    [json.jsonString, undefined, ''],
    [json.jsonStringOrNull, '', null],
    [json.jsonTrimmedOrNull, ' a ', 'a'],
    [json.jsonIntOrNull, 3.9, 3],
    [json.jsonIntOrNull, -3.9, -3],
    [json.jsonIntOrNull, ' 42 ', 42],
    [json.jsonIntOrNull, '0x1F', 31],
    [json.jsonIntOrNull, '4.2', null],
    [json.jsonIntOrNull, '12abc', null],
    [json.jsonIntOrNull, '9'.repeat(400), null],
    [json.jsonInt, 'abc', 0],
    [json.jsonDoubleOrNull, '2.5e1', 25],
    [json.jsonDoubleOrNull, 'Infinity of things', null],
    [json.jsonDoubleOrNull, '5.', 5],
    [json.jsonDouble, undefined, 0],
    [json.jsonStringList, ['a', '', 3, null], ['a', '3']],
    [json.jsonTrimmedStringList, [' a ', ' '], ['a']],
  ])('%o of %j is %j', (reader, value, expected) => {
    expect(read(reader, value)).toEqual(expected)
  })

  it('reads a number of any length at once', () => {
    expect(json.jsonDoubleOrNull({ size: `${'1'.repeat(400_000)}x` }, 'size')).toBeNull()
  })

  it('hands an empty map to the parser for an element that is no object', () => {
    expect(json.jsonList({ items: [{ id: 1 }, 2] }, 'items', (item) => json.jsonInt(item, 'id'))).toEqual([1, 0])
  })
})

describe('parseIsoDate', () => {
  it.each([
    ['2026-01-02T03:04:05Z', Date.UTC(2026, 0, 2, 3, 4, 5)],
    ['2026-01-02T03:04:05.678901+08:00', Date.UTC(2026, 0, 1, 19, 4, 5, 678)],
    ['2026-01-02', new Date(2026, 0, 2).getTime()],
    ['2026-01-02 03:04', new Date(2026, 0, 2, 3, 4).getTime()],
  ])('reads %s', (text, expected) => expect(parseIsoDate(text)?.getTime()).toBe(expected))

  it.each(['', '2026-02-30', '2026-01-02T25:00Z', 'Jan 2 2026', '12'])('refuses %j', (text) =>
    expect(parseIsoDate(text)).toBeNull(),
  )
})

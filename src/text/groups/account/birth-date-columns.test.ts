import { expect, it } from 'vitest'
import { birthDateColumns } from './birth-date-columns'

it.each([
  [' DMY ', 'day month year'],
  ['mdy', 'month day year'],
  ['ymdd', 'year month day'],
  ['yyd', 'year month day'],
  ['', 'year month day'],
])('orders the columns by "%s"', (dateOrder, columns) => expect(birthDateColumns(dateOrder).join(' ')).toBe(columns))

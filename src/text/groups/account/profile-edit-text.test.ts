import { expect, it } from 'vitest'
import { provideTexts } from '../../provide-texts'
import { textNow } from '../../use-text'
import { birthDateColumns, VarnelProfileEditPageText } from './profile-edit-text'

it.each([
  [' DMY ', 'day month year'],
  ['mdy', 'month day year'],
  ['ymdd', 'year month day'],
  ['yyd', 'year month day'],
  ['', 'year month day'],
])('orders the columns by "%s"', (dateOrder, columns) => expect(birthDateColumns(dateOrder).join(' ')).toBe(columns))

it('names the months of the birth-date picker', async () => {
  await provideTexts('en')
  const text = textNow(VarnelProfileEditPageText)
  expect([text.pickerPart('month', { value: 3 }), text.pickerPart('year', { value: 1999 })]).toEqual(['Mar', '1999'])
})

import { expect, it } from 'vitest'
import { pictureAddress } from './picture-address'

it('finds what ships with the app and leaves network addresses alone', () => {
  expect(pictureAddress('asset:assets/svgs/example_book.svg')).toMatch(/\/assets\/svgs\/example_book\.svg$/)
  expect(pictureAddress('https://covers.example/a.png')).toBe('https://covers.example/a.png')
})

it.each([
  'asset:assets/images/none.png',
  'asset:assets/images/../svgs/example_book.svg',
  'asset:/assets/svgs/example_book.svg',
  'asset:assets/i18n/en.json',
  'asset:https://elsewhere.example/a.png',
  'http://covers.example/a.png',
  'https://me:secret@covers.example/a.png',
  '/local-server/control/world',
])('knows no picture %s', (reference) => expect(pictureAddress(reference)).toBeNull())

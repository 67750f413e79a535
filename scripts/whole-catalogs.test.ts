import { expect, it } from 'vitest'
import { filled } from './whole-catalogs'

it('fills holes at any depth and keeps what is there', () => {
  const french = { nav: { home: 'Accueil' }, marks: { other: '{count} marques' } }
  const english = {
    nav: { home: 'Home', shelf: 'Shelf' },
    marks: { one: 'a mark', other: 'marks' },
    app: { title: 'V' },
  }
  expect(filled(french, english)).toEqual({
    nav: { home: 'Accueil', shelf: 'Shelf' },
    marks: { one: 'a mark', other: '{count} marques' },
    app: { title: 'V' },
  })
})

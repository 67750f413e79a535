import { expect, it } from 'vitest'
import { type ShelfBookEntry, type ShelfBookSort, sortShelfBooks } from './shelf-books'

const book = (title: string, facts: Partial<ShelfBookEntry> = {}): ShelfBookEntry => ({
  key: title,
  id: title,
  title,
  author: '',
  coverUrl: null,
  progress: null,
  lastReadAt: null,
  updatedAt: null,
  hasUpdate: (facts.updatedAt ?? null) !== null,
  own: null,
  ...facts,
})

const books = [
  book('Zebra', { progress: 0, updatedAt: 1 }),
  book('apple', { progress: 0.2, lastReadAt: 5 }),
  book('Berg', { progress: 1, lastReadAt: 9, updatedAt: 3 }),
  book('éclair'),
  book('cat', { progress: 0.5 }),
]

it.each<[ShelfBookSort, string]>([
  ['recentRead', 'Berg apple cat Zebra éclair'],
  ['recentUpdate', 'Berg Zebra apple éclair cat'],
  ['progress', 'Berg cat apple Zebra éclair'],
  ['title', 'apple Berg cat Zebra éclair'],
])('sorts by %s', (sort, expected) => {
  const titles = sortShelfBooks(books, sort).map(({ title }) => title)
  expect(titles.join(' ')).toBe(expected)
})

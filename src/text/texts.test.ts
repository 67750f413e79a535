/*
 * Declares one group with the different kinds of text and reads it over a small catalogue. The
 * same declaration is used in two directions: an instance reads texts through its members, while
 * the class itself lists the keys that a catalogue must hold. A change to a member therefore
 * touches the catalogue, the expected texts and the list of wanted keys, which all follow the
 * order of the declaration or its paths.
 */
import { expect, it } from 'vitest'
import { choice, openChoice } from './choice'
import { compact, fixed } from './placeholders'
import { VarnelTextCatalog } from './text-catalog'
import { at, counted, format, group, plain, plural } from './text-kinds'
import { texts } from './texts'

/**
 * Stands before `Search`, whose declaration takes this class as a value while it is being
 * evaluated.
 */
class Wish extends texts('search.wish', { title: plain }) {}

/**
 * A path given with `at` replaces the member's name: `apple` reads `search.actions.apple`.
 * `tooLong` is a plain string and not a function, since its only placeholder is fixed and leaves
 * the caller nothing to give.
 */
class Search extends texts('search', {
  title: plain,
  apple: at('actions.apple'),
  hit: format('chapter', 'title'),
  tooLong: format(fixed('max', 2000)),
  heat: format(compact('count')),
  books: plural('count', 'curator'),
  readers: plural(compact('count')),
  price: counted('coins', 'title'),
  unit: plural(),
  tab: at('tabs', choice(['books', 'users'])),
  scene: at('scenes.*.title', choice(['like'])),
  day: at('pickers', choice(['day'], { of: format('value') })),
  reason: choice({ wrong_word: 'reasonWord' }, { otherwise: 'reasonOther' }),
  role: choice({ author: 'roleAuthor' }, { otherwise: null }),
  source: openChoice({ otherwise: null }),
  closed: openChoice({ otherwise: 'other' }),
  wish: group(Wish),
}) {}

/**
 * The form for thousands lies under `format`, outside the group, and gives "12.6K hot" its K.
 */
const catalog = new VarnelTextCatalog('en', {
  format: { count: { thousand: '{value}K' } },
  search: {
    title: 'Search',
    actions: { apple: 'Apple' },
    hit: '{chapter}. {title}',
    tooLong: 'Up to {max}',
    heat: '{count} hot',
    books: { one: 'a book by {curator}', other: '{count} books by {curator}' },
    price: { one: '{title} for {coins} coin', other: '{title} for {coins} coins' },
    readers: { one: '{count} reader', other: '{count} readers' },
    unit: { one: 'mark', other: 'marks' },
    tabs: { books: 'Books', users: 'Readers' },
    scenes: { like: { title: 'Like it' } },
    pickers: { day: 'Day {value}' },
    reasonWord: 'Wrong word',
    reasonOther: 'Something else',
    roleAuthor: 'Author',
    source: { gift: 'Gift' },
    closed: { other: 'Closed' },
    wish: { title: 'Wish' },
  },
})

it('reads every kind of text from its place', () => {
  const text = new Search(catalog)
  // The coins given as "+12" pick the form as the number 12, but are written as they came, since a
  // string is no integer: "Rain for +12 coins".
  expect([
    text.title,
    text.apple,
    text.hit({ chapter: 3, title: 'Rain' }),
    text.tooLong,
    text.heat({ count: 12_600 }),
    text.books(1, { curator: 'Lin' }),
    text.books(2, { curator: 'Lin' }),
    text.readers(1234),
    text.price({ coins: 1, title: 'Rain' }),
    text.price({ coins: '+12', title: 'Rain' }),
    text.unit(1),
    text.tab('users'),
    text.scene('like'),
    text.day('day', { value: 5 }),
    text.reason('wrong_word'),
    text.reason('constructor'),
    text.role('author'),
    text.role(null),
    text.source('gift'),
    text.source('loan'),
    text.closed('quiet'),
    text.wish.title,
  ]).toEqual([
    'Search',
    'Apple',
    '3. Rain',
    'Up to 2000',
    '12.6K hot',
    'a book by Lin',
    '2 books by Lin',
    '1.2K readers',
    'Rain for 1 coin',
    'Rain for +12 coins',
    'mark',
    'Readers',
    'Like it',
    'Day 5',
    'Wrong word',
    'Something else',
    'Author',
    null,
    'Gift',
    null,
    'Closed',
    'Wish',
  ])
})

it('speaks of thousands where a count is written short', () => {
  const form = { few: '{count} подписчика', many: '{count} подписчиков' }
  const tree = { format: { count: { thousand: '{value} тыс.' } }, search: { readers: form } }
  const text = new Search(new VarnelTextCatalog('ru', tree))
  // 904 ends in 4 and takes `few`. 1904 would too, but is written short and so counted as 1000,
  // which takes `many`.
  expect([text.readers(904), text.readers(1904)]).toEqual(['904 подписчика', '1,9 тыс. подписчиков'])
})

it('hands on all texts with some of them exchanged', () => {
  // Spreading copies only an object's own enumerable members, so this holds as long as the texts
  // are defined on the instance and not on its prototype.
  expect({ ...new Search(catalog), title: 'Find' }).toMatchObject({ title: 'Find', apple: 'Apple' })
})

it('tells what a catalogue must hold', () => {
  // `wish` adds nothing here, because a nested group lists its own texts. `closed` adds two keys:
  // the open `*` and the `other` it falls back to.
  expect(Search.wanted.map(({ key }) => key)).toEqual([
    'search.title',
    'search.actions.apple',
    'search.hit',
    'search.tooLong',
    'search.heat',
    'search.books',
    'search.readers',
    'search.price',
    'search.unit',
    'search.tabs.books',
    'search.tabs.users',
    'search.scenes.like.title',
    'search.pickers.day',
    'search.reasonWord',
    'search.reasonOther',
    'search.roleAuthor',
    'search.source.*',
    'search.closed.*',
    'search.closed.other',
  ])
  // The counter comes first among the placeholders, before those named after it.
  expect(Search.wanted[5]).toEqual({ key: 'search.books', placeholders: ['count', 'curator'], countedBy: 'count' })
})

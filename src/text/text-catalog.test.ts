import { afterEach, expect, it, vi } from 'vitest'
import { VarnelTextCatalog } from './text-catalog'

const chinese = {
  reader: { title: '阅读', marks: { other: '{count} 处划线' }, only: '只有中文', page: 7 },
}
const english = { reader: { title: 'Reader', marks: { one: '{count} highlight', other: '{count} highlights' } } }
const catalog = new VarnelTextCatalog('en-GB', english, chinese)

afterEach(() => vi.restoreAllMocks())

it('answers from the language, then from the fallback, then with the key', () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(catalog.text('reader.title')).toBe('Reader')
  expect(log).not.toHaveBeenCalled()
  expect(catalog.text('reader.only')).toBe('只有中文')
  expect(log).toHaveBeenLastCalledWith('[VarnelI18n] Missing "reader.only" in en-GB, fallback to zh-Hans.')
  expect(catalog.text('reader.nowhere')).toBe('reader.nowhere')
  expect(log).toHaveBeenLastCalledWith('[VarnelI18n] Missing "reader.nowhere" in all catalogs.')
})

it.each(['reader', 'reader.page', 'reader.title.more', 'reader.constructor'])('takes no text from "%s"', (key) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(catalog.maybeText(key)).toBeNull()
})

it('fills placeholders one after the other and leaves strangers alone', () => {
  const greeting = new VarnelTextCatalog('en', { hi: '{name}, {name} and {other}: $& {count}' }, {})
  expect(greeting.format('hi', { name: '{count}', count: 3 })).toBe('3, 3 and {other}: $& 3')
})

it('picks the plural form of the language, else the general one', () => {
  expect(catalog.plural('reader.marks', 1, { count: 1 })).toBe('1 highlight')
  expect(catalog.plural('reader.marks', 0, { count: 0 })).toBe('0 highlights')
  expect(new VarnelTextCatalog('ru', { marks: { other: 'x{count}' } }, {}).plural('marks', 2, { count: 2 })).toBe('x2')
})

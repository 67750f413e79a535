/*
 * Checks how a catalogue finds a text by its dotted key, fills in values and chooses plural forms,
 * and what it shows when a text is missing.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { VarnelTextCatalog } from './text-catalog'

const catalog = new VarnelTextCatalog('en-GB', {
  reader: { title: 'Reader', marks: { one: '{count} highlight', other: '{count} highlights' }, page: 7 },
  hi: '{name}, {name} and {other}: $& {count}',
})

afterEach(() => vi.restoreAllMocks())

it('shows the key of a text that is missing, and says so once', () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(catalog.text('reader.title')).toBe('Reader')
  // Asked twice, since the second miss must not be logged. Reported keys are remembered for the
  // whole module, so another test that expects this warning needs a key of its own.
  for (let time = 0; time < 2; time++) expect(catalog.text('reader.nowhere')).toBe('reader.nowhere')
  expect(log.mock.calls).toEqual([['[VarnelI18n] Missing "reader.nowhere" in all catalogs.']])
})

// In turn: a namespace, a number, a step below a text, and a name that objects merely inherit.
it.each(['reader', 'reader.page', 'reader.title.more', 'reader.constructor'])('takes no text from "%s"', (key) => {
  expect(catalog.maybeText(key)).toBeNull()
})

it('fills all placeholders at once and leaves strangers alone', () => {
  expect(catalog.format('hi', { name: '{count}', count: 3 })).toBe('{count}, {count} and {other}: $& 3')
})

it('sets a value apart that could turn the words around it', () => {
  const filled = (name: string) => catalog.format('hi', { name, count: 3 })
  expect(filled('ألف')).toBe('\u2068ألف\u2069, \u2068ألف\u2069 and {other}: $& 3')
  expect(filled('\u202eevil')).toContain('\u2068\u202eevil\u2069')
})

it('picks the plural form of the language, else the general one', () => {
  expect(catalog.plural('reader.marks', 1, { count: 1 })).toBe('1 highlight')
  expect(catalog.plural('reader.marks', 0, { count: 0 })).toBe('0 highlights')
  // Russian 2 asks for `few`, which this catalogue lacks, so `other` steps in.
  expect(new VarnelTextCatalog('ru', { marks: { other: 'x{count}' } }).plural('marks', 2, { count: 2 })).toBe('x2')
})

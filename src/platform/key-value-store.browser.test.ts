import { afterEach, expect, it, vi } from 'vitest'
import { Table } from './database'
import { openPlatformCache, openPlatformKvStore, type ScopedPlatformKvStore } from './key-value-store'

let name = ''
const open = () => {
  name ||= `test-${crypto.randomUUID()}`
  return openPlatformKvStore(name)
}
const onDevice = async () => {
  const entries = await new Table(name).entries()
  return Object.fromEntries(entries.filter(([key]) => key !== 'arrived-before'))
}

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
  name = ''
})

it('answers at once and has the values on the device soon after', async () => {
  const store = await open()
  store.setString('a', '1')
  store.setString('b', '2')
  store.remove('a')
  expect([store.getString('a'), store.getString('b'), store.keys()]).toEqual([null, '2', ['b']])
  await expect.poll(onDevice).toEqual({ b: '2' })
  expect((await open()).getString('b')).toBe('2')
  store.clearAll()
  await expect.poll(onDevice).toEqual({})
})

it('keeps what changes while the page goes, whatever is still being written', async () => {
  const store = await open()
  vi.spyOn(Table.prototype, 'write').mockReturnValueOnce(new Promise(() => {}))
  store.setString('a', '1')
  await new Promise((resolve) => setTimeout(resolve))
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  store.setString('b', '2')
  await expect.poll(onDevice).toEqual({ b: '2' })
})

/** A page that is going: what its table is given now is lost, and nobody hears of it. */
async function setWhileGoing(store: ScopedPlatformKvStore, texts: Record<string, string | null>) {
  const write = vi.spyOn(Table.prototype, 'write').mockReturnValue(new Promise(() => {}))
  for (const [key, text] of Object.entries(texts)) {
    if (text === null) store.remove(key)
    else store.setString(key, text)
    await new Promise((resolve) => setTimeout(resolve))
  }
  write.mockRestore()
}

it('has at the next start what was set while the page went, but nothing older than what another tab wrote', async () => {
  const [gone, other] = [await open(), await open()]
  gone.setString('c', '0')
  await expect.poll(() => other.getString('c')).toBe('0')
  await setWhileGoing(gone, { a: '1', b: '1', c: null })
  other.setString('b', '2')
  await expect.poll(onDevice).toEqual({ b: '2', c: '0' })
  const next = await open()
  expect([next.getString('a'), next.getString('b'), next.getString('c')]).toEqual(['1', '2', null])
  await expect.poll(onDevice).toEqual({ a: '1', b: '2' })
  await expect.poll(() => Object.keys(localStorage)).toEqual([])
})

it('has the newest text after the browser was killed, which may bring back what had gone from localStorage', async () => {
  await setWhileGoing(await open(), { place: '1', list: 'a' })
  const old = Object.entries(localStorage)
  const store = await open()
  await expect.poll(() => Object.keys(localStorage)).toEqual([])
  store.setString('place', '2')
  store.change('list', (stored) => `${stored}b`)
  await expect.poll(onDevice).toEqual({ place: '2', list: 'ab' })
  await expect.poll(() => Object.keys(localStorage)).toEqual([])
  for (const [key, text] of old) localStorage.setItem(key, text)
  const next = await open()
  expect([next.getString('place'), next.getString('list')]).toEqual(['2', 'ab'])
})

it('goes on from what other pages have written when the browser brings the page back', async () => {
  const store = await open()
  const table = new Table(name)
  await setWhileGoing(store, { a: '1' })
  dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
  const change = table.change('list', (stored) => `${stored ?? ''}b`)
  await table.write([
    ['a', '2'],
    ['list', 'a'],
  ])
  // Whoever wrote these had taken over what was under way.
  localStorage.clear()
  dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  expect(await change).toBe('ab')
  await expect.poll(() => store.getString('a')).toBe('2')
  expect(await onDevice()).toEqual({ a: '2', list: 'ab' })
})

it('does not make a change again that another page has taken over and undone', async () => {
  const store = await open()
  store.change('list', () => 'a')
  dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
  await expect.poll(() => Object.keys(localStorage)).toHaveLength(1)
  localStorage.clear()
  dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  store.setString('last', '1')
  await expect.poll(onDevice).toEqual({ last: '1' })
  expect(store.getString('list')).toBeNull()
})

it('loses nothing that two tabs add to a list at once', async () => {
  const [one, other] = [await open(), await open()]
  const add = (item: string) => (stored: string | null) => (stored ?? '') + item
  const items = [...'abcdefgh']
  for (const item of items) {
    const tab = item < 'e' ? one : other
    tab.change('list', add(item))
    expect(tab.getString('list')).toContain(item)
    if (item === 'b' || item === 'f') await new Promise((resolve) => setTimeout(resolve))
  }
  await expect.poll(async () => [...String((await onDevice()).list)].sort()).toEqual(items)
  await expect.poll(() => [...(one.getString('list') ?? '')].sort()).toEqual(items)
  expect(other.getString('list')).toBe(one.getString('list'))
  expect(Object.keys(localStorage)).toEqual([])
})

it('shows a change to the other tabs, so that they build on it', async () => {
  const [one, other] = [await open(), await open()]
  one.setString('list', 'a')
  await expect.poll(() => other.getString('list')).toBe('a')
  other.setString('list', `${other.getString('list')}b`)
  await expect.poll(() => one.getString('list')).toBe('ab')
  one.remove('list')
  await expect.poll(() => other.getString('list')).toBeNull()
})

it('keeps a value that the device has no room for, saves the others, and puts no value into the log', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const store = await open()
  const put = IDBObjectStore.prototype.put
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value, key) {
    if (value === 'huge') throw new DOMException('no room for huge', 'QuotaExceededError')
    return put.call(this, value, key)
  })
  store.setString('a', 'huge')
  store.setString('b', 'small')
  await expect(store.saved('a')).rejects.toThrow('QuotaExceededError')
  await store.saved('b')
  expect([await onDevice(), store.getString('a')]).toEqual([{ b: 'small' }, 'huge'])
  expect(warn.mock.calls).toEqual([[`[KeyValueStore] A value stays in memory only: ${name}: QuotaExceededError`]])
})

it('starts a cache empty that the device does not give back', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('broken', 'UnknownError')
  })
  await expect(open()).rejects.toThrow('UnknownError')
  const cache = await openPlatformCache(name)
  cache.setString('a', '1')
  expect(cache.getString('a')).toBe('1')
})

it('goes on after the browser has closed its database', async () => {
  const store = await open()
  const transaction = IDBDatabase.prototype.transaction
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(function (this: IDBDatabase, ...args) {
    this.close()
    return transaction.apply(this, args)
  })
  store.setString('a', '1')
  await expect.poll(onDevice).toEqual({ a: '1' })
})

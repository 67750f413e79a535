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
  const texts = entries.map(([key, value]) => [key, (value as { text: string | null }).text] as const)
  return Object.fromEntries(texts.filter(([, text]) => text !== null))
}
const underWay = () => Object.keys(localStorage).filter((key) => key.startsWith(`${name}/`))
const add = (item: string) => (stored: string | null) => (stored ?? '') + item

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

/** A page that is going: what its table is given now is lost, and nobody hears of it. */
async function whileGoing(work: () => void) {
  const change = vi.spyOn(Table.prototype, 'change').mockReturnValue(new Promise(() => {}))
  work()
  await new Promise((resolve) => setTimeout(resolve))
  change.mockRestore()
}
const leave = () => dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
const comeBack = () => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))

it('has at the next start what was set while the page went, but nothing older than what another tab wrote', async () => {
  const [gone, other] = [await open(), await open()]
  gone.setString('c', '0')
  await expect.poll(() => other.getString('c')).toBe('0')
  await whileGoing(() => {
    gone.setString('a', '1')
    gone.setString('b', '1')
    gone.remove('c')
  })
  other.setString('b', '2')
  await expect.poll(onDevice).toEqual({ b: '2', c: '0' })
  const next = await open()
  expect([next.getString('a'), next.getString('b'), next.getString('c')]).toEqual(['1', '2', null])
  await expect.poll(onDevice).toEqual({ a: '1', b: '2' })
  await expect.poll(underWay).toEqual([])
})

it('lets a tab that lay idle add to a list what a page that went had added to it', async () => {
  const [gone, idle] = [await open(), await open()]
  gone.change('list', add('a'))
  await expect.poll(() => idle.getString('list')).toBe('a')
  await whileGoing(() => gone.change('list', add('b')))
  idle.change('list', add('c'))
  expect(idle.getString('list')).toBe('abc')
  await expect.poll(onDevice).toEqual({ list: 'abc' })
})

it('has the newest text after the browser was killed, which may bring back what had gone from localStorage', async () => {
  const store = await open()
  await whileGoing(() => {
    store.setString('place', '1')
    store.setString('gone', '1')
    store.change('list', add('a'))
  })
  const old = Object.entries(localStorage)
  const next = await open()
  await expect.poll(underWay).toEqual([])
  next.setString('place', '2')
  next.remove('gone')
  next.change('list', add('b'))
  await expect.poll(onDevice).toEqual({ place: '2', list: 'ab' })
  await expect.poll(underWay).toEqual([])
  localStorage.clear()
  for (const [key, text] of old) localStorage.setItem(key, text)
  const last = await open()
  expect([last.getString('place'), last.getString('gone'), last.getString('list')]).toEqual(['2', null, 'ab'])
  // Counts go on from what the device has, not from what was brought back.
  await whileGoing(() => last.setString('place', '3'))
  expect((await open()).getString('place')).toBe('3')
})

/** Another page with the same store, which the browser can keep for the way back while this one goes on. */
async function openInOtherPage() {
  name ||= `test-${crypto.randomUUID()}`
  const frame = document.body.appendChild(document.createElement('iframe'))
  const page = frame.contentWindow as Window & typeof globalThis
  const load = page.Function('file', 'return import(file)')
  const { openPlatformKvStore } = await load(new URL('./key-value-store.ts', import.meta.url).href)
  const tell = (event: string) => () => page.dispatchEvent(new PageTransitionEvent(event, { persisted: true }))
  const store: ScopedPlatformKvStore = await openPlatformKvStore(name)
  return { store, leave: tell('pagehide'), comeBack: tell('pageshow') }
}

it('goes on from what other pages have written when the browser brings the page back', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { store, leave, comeBack } = await openInOtherPage()
  store.setString('a', '1')
  store.change('list', add('a'))
  leave()
  store.change('list', add('b'))
  const next = await open()
  expect([next.getString('a'), next.getString('list')]).toEqual(['1', 'ab'])
  next.setString('a', '2')
  next.remove('list')
  comeBack()
  await expect.poll(() => [store.getString('a'), store.getString('list')]).toEqual(['2', null])
  store.change('list', add('c'))
  await expect.poll(onDevice).toEqual({ a: '2', list: 'c' })
})

it('never says of a page that was left that a value is not saved, since the next page has it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const store = await open()
  leave()
  store.setString('a', '1')
  const saved = store.saved('a')
  await new Promise((resolve) => setTimeout(resolve, 20))
  comeBack()
  await saved
  expect(await onDevice()).toEqual({ a: '1' })
})

it('has a value that neither store takes still on the way back, and saves it once there is room', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const store = await open()
  store.setString('a', 'old')
  await expect.poll(onDevice).toEqual({ a: 'old' })
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  store.setString('a', 'new')
  await expect.poll(() => put.mock.calls.length).toBeGreaterThan(0)
  leave()
  vi.restoreAllMocks()
  comeBack()
  await expect.poll(onDevice).toEqual({ a: 'new' })
  expect(store.getString('a')).toBe('new')
})

it('does without localStorage', async () => {
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('blocked', 'SecurityError')
  })
  const [one, other] = [await open(), await open()]
  one.change('list', add('a'))
  other.change('list', add('b'))
  other.setString('place', '1')
  await expect.poll(async () => [...String((await onDevice()).list)].sort()).toEqual(['a', 'b'])
  one.setString('place', '2')
  await expect.poll(() => other.getString('place')).toBe('2')
  expect((await open()).getString('place')).toBe('2')
})

it('does without other tabs where the browser lets nobody reach them', async () => {
  vi.spyOn(window, 'BroadcastChannel').mockImplementation(function refuse() {
    throw new DOMException('blocked', 'SecurityError')
  })
  const store = await open()
  store.setString('a', '1')
  await expect.poll(onDevice).toEqual({ a: '1' })
})

it('shows nothing again that a cache has dropped while the page went', async () => {
  name = `test-${crypto.randomUUID()}`
  const cache = await openPlatformCache(name)
  cache.setString('a', '1')
  cache.setString('b', '1')
  await expect.poll(onDevice).toEqual({ a: '1', b: '1' })
  await whileGoing(() => {
    cache.remove('a')
    cache.setString('b', '2')
  })
  expect(underWay()).toEqual([`${name}/a`])
  const next = await openPlatformCache(name)
  expect([next.getString('a'), next.getString('b')]).toEqual([null, '1'])
})

it('has at the next start what a cache had yet to write when the page went', async () => {
  name = `test-${crypto.randomUUID()}`
  const cache = await openPlatformCache(name)
  await whileGoing(() => cache.setString('seen', '1'))
  expect(underWay()).toEqual([])
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  expect((await openPlatformCache(name)).getString('seen')).toBe('1')
  await expect.poll(underWay).toEqual([])
})

it('loses nothing that two tabs add to a list at once', async () => {
  const [one, other] = [await open(), await open()]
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
  await expect.poll(underWay).toEqual([])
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
    if (value.text === 'huge') throw new DOMException('no room for huge', 'QuotaExceededError')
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
  const onEmptied = vi.fn()
  const cache = await openPlatformCache(name, onEmptied)
  expect(onEmptied).toHaveBeenCalledOnce()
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

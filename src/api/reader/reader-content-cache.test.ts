import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { FileStore } from '../../platform/file-store'
import { memoryFileStore } from '../../platform/memory-file-store'
import { isFreshCopy, ReaderContentCache, readerContentLimits } from './reader-content-cache'

const minute = 60_000
const day = 24 * 60 * minute
const place = (contentId: string, edition = 'auto') => ({ workId: 'w', contentId, edition })

let files: FileStore
/** Another start of the app, or another tab. */
const open = (userId: string | null = 'u') => new ReaderContentCache(files, () => userId)
const settled = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01') })
  files = memoryFileStore()
})
afterEach(() => vi.useRealTimers())

it.each([
  [29 * minute, true, true],
  [31 * minute, true, false],
  [14 * day, true, false],
  [15 * day, false, false],
  [-minute, false, false],
])('after %d ms a copy is served: %s, without asking: %s', async (age, isServed, isFresh) => {
  open().write(place('a'), '{}', { persist: true })
  await settled()
  vi.setSystemTime(Date.now() + age)
  for (const cache of [open(), open()]) {
    const copy = await cache.read(place('a'))
    expect([copy !== null, copy !== null && isFreshCopy(copy)]).toEqual([isServed, isFresh])
  }
})

it('keeps the copies of readers and editions apart', async () => {
  open().write(place('a'), '1', { persist: true })
  await settled()
  expect(await open().read(place('a', 'source'))).toBeNull()
  expect(await open('other').read(place('a'))).toBeNull()
})

it('knows what the server has sent while the device was looked through', async () => {
  open().write(place('a'), '1', { persist: true })
  await settled()
  const cache = open()
  const copy = cache.read(place('a'))
  cache.write(place('a'), '2', { persist: true })
  expect([(await copy)?.json, (await cache.read(place('a')))?.json]).toEqual(['2', '2'])
})

it('leaves nothing on the device that the server wants nobody to keep', async () => {
  const cache = open()
  cache.write(place('a'), '1', { persist: true })
  cache.write(place('a'), '2', { persist: false })
  await settled()
  expect((await cache.read(place('a')))?.json).toBe('2')
  expect(await open().read(place('a'))).toBeNull()
})

it('leaves no text behind when the page goes while a copy is removed', async () => {
  open().write(place('a'), '1', { persist: true })
  await settled()
  const { remove } = files
  files.remove = async (path) => {
    files.remove = () => new Promise(() => {})
    await remove(path)
  }
  void open().removeContent('a')
  await settled()
  files.remove = remove
  await open().removeContent('a')
  expect((await files.list()).size).toBe(0)
})

it('lets go what was read longest ago, and whatever belongs to a work that is closed to the reader', async () => {
  const cache = open()
  for (let count = 0; count <= readerContentLimits.copies; count++) {
    cache.write(place(`c${count}`), '1', { persist: true })
    await vi.advanceTimersByTimeAsync(1000)
    // The first stays, since somebody reads it.
    if (count % 30 === 29) await open().read(place('c0'))
  }
  await settled()
  const kept = await Promise.all(['c0', 'c1', 'c2'].map(async (id) => (await open().read(place(id))) !== null))
  expect(kept).toEqual([true, false, true])
  await cache.removeWork('w')
  expect((await files.list()).size).toBe(0)
})

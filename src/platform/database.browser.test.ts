import { openDB } from 'idb'
import { afterEach, expect, it, vi } from 'vitest'
import { Table } from './database'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('waits long for a table that keeps silent, but not again for each of its answers', async () => {
  const table = new Table(`test-${crypto.randomUUID()}`)
  await table.write([['a', 1]])
  let isHeld = true
  const { store } = (await openDB(table.name)).transaction('entries', 'readwrite')
  const hold = (): unknown => isHeld && store.get('a').then(hold)
  hold()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  for (const time of [10_000, 1000, 1000]) {
    const answer = expect(table.get('a')).rejects.toThrow('no answer')
    await vi.advanceTimersByTimeAsync(time)
    await answer
  }
  isHeld = false
  expect(await table.get('a')).toBe(1)
})

const beInWebKit = () => vi.spyOn(navigator, 'vendor', 'get').mockReturnValue('Apple Computer, Inc.')

it('leaves no table half made in WebKit when the page is left, and makes it once the page is back', async () => {
  beInWebKit()
  const table = new Table(`test-${crypto.randomUUID()}`)
  const answer = table.entries()
  for (let turn = 0; turn < 100 && frames.length === 0; turn++) await null
  expect(frames.length).toBe(1)
  dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
  expect(frames.length).toBe(0)
  dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  expect(await answer).toEqual([])
})

it('makes a table itself in WebKit where its frame keeps silent', async () => {
  beInWebKit()
  const silent = { indexedDB: { open: () => ({}) } } as unknown as Window
  vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue(silent)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const answer = new Table(`test-${crypto.randomUUID()}`).entries()
  await vi.advanceTimersByTimeAsync(1000)
  expect(await answer).toEqual([])
})

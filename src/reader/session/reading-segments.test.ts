import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type ReadingPosition, type ReadingSample, ReadingSegments } from './reading-segments'

interface Segment {
  readonly chapter_id: string
  readonly metadata: Readonly<Record<string, unknown>>
}

let sent: Segment[]
let read: Record<string, number>
let segments: ReadingSegments
beforeEach(() => {
  vi.useFakeTimers()
  sent = []
  read = {}
  segments = new ReadingSegments('w1', {
    send: async (event) => void sent.push(event as unknown as Segment),
    onActive: (chapterId, time) => {
      read[chapterId] = (read[chapterId] ?? 0) + time
    },
  })
})
afterEach(() => vi.useRealTimers())

const at = (changes: Partial<ReadingPosition> = {}): ReadingPosition => ({
  chapterId: 'c1',
  locale: 'en',
  moveKind: 'page',
  offset: 100,
  account: 'ann:1',
  ...changes,
})

/** A sample each second. */
function readFor(seconds: number, position: ReadingPosition | null = at(), sample: Partial<ReadingSample> = {}) {
  for (let second = 0; second < seconds; second++) {
    vi.advanceTimersByTime(1000)
    segments.sample(position, { isVisible: true, ...sample })
  }
}
const touch = (position = at()) => segments.sample(position, { isVisible: true, hasInteracted: true })
const told = () => sent.map(({ chapter_id, metadata }) => [chapter_id, metadata.seq, metadata.active_ms_total])

it('tells every quarter of a minute how long somebody has read in all', async () => {
  touch()
  readFor(31)
  await segments.close()
  expect(told()).toEqual([
    ['c1', 1, 15_000],
    ['c1', 2, 30_000],
    ['c1', 3, 31_000],
  ])
})

it('counts two seconds at most between samples, and none without a reader', () => {
  touch()
  vi.advanceTimersByTime(5000)
  segments.sample(at(), { isVisible: true })
  expect(read).toEqual({ c1: 2000 })
  readFor(200)
  // They touched the page a minute before they were lost.
  expect(read.c1).toBe(57_000)
})

it.each([
  ['the page is hidden', at(), { isVisible: false }, 1],
  ['nothing is open', null, {}, 1],
  ['something has to be decided, without telling of it yet', at(), { isPaused: true }, 0],
])('stops when %s', async (_, position, sample, events) => {
  touch()
  readFor(3)
  readFor(5, position, sample)
  await Promise.resolve()
  expect([read.c1, sent.length]).toEqual([4000, events])
})

it('tells where the reader went: on by pages, or back in a jump', async () => {
  touch()
  readFor(14)
  readFor(1, at({ offset: 300 }))
  readFor(15, at({ offset: 50 }))
  await segments.close()
  expect(sent.map(({ metadata }) => metadata)).toMatchObject([
    { anchor_start: 100, anchor_end: 300, navigation_kind: 'page' },
    { anchor_start: 50, anchor_end: 50, navigation_kind: 'jump' },
  ])
})

it('parts chapters, texts, readers and evenings', async () => {
  touch()
  readFor(3)
  readFor(3, at({ chapterId: 'c2' }))
  readFor(3, at({ chapterId: 'c2', locale: 'zh' }))
  segments.startOver()
  touch(at({ account: 'ben:2' }))
  readFor(3, at({ account: 'ben:2' }))
  vi.advanceTimersByTime(31 * 60_000)
  touch(at({ account: 'ben:2' }))
  readFor(3, at({ account: 'ben:2' }))
  await segments.close()
  expect(told().map(([chapter, sequence]) => [chapter, sequence])).toEqual([
    ['c1', 1],
    ['c2', 2],
    ['c2', 1],
    ['c1', 1],
    ['c1', 1],
  ])
  expect(new Set(sent.map(({ metadata }) => metadata.session_id)).size).toBe(4)
})

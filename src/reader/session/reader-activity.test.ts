import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import { ReaderActivity } from './reader-activity'
import type { ReadingSegment } from './reading-segments'
import { closeReader, openReader, startReaderDevice, until } from './test-reader'

const book = works().find(({ access, translations }) => access === 'free' && !translations)!
const [chapter] = book.chapters()

it('tells the server where somebody has read, and only of what they saw', async () => {
  // In whole milliseconds: fractions add up to less than they are.
  let now = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  const server = createLocalServer()
  await signInTestReader(await startReaderDevice(server.fetch))
  const reader = openReader(book.id)
  const { core } = reader
  await until(() => expect(core.pages.position.value?.chapterId).toBe(chapter!.id))
  const segments: ReadingSegment[] = []
  const follow = (isInSight: () => boolean) =>
    new ReaderActivity(core, { bookId: book.id, isInSight, send: async (segment) => void segments.push(segment) })
  const [seen, covered] = [follow(() => true), follow(() => false)]

  // They go on and back, with a second for each place.
  for (const paragraphIndex of [1, 2, 0, 3]) {
    core.pages.goTo({ chapterId: chapter!.id, spot: { paragraphIndex, charStart: 0 } })
    await until(() => expect(core.pages.position.value?.anchor.paragraphIndex).toBe(paragraphIndex))
    now += 1000
  }
  expect(covered.timeIn(chapter!.id)).toBe(undefined)
  await closeReader(reader)
  clock.mockRestore()
  expect(seen.timeIn(chapter!.id)).toBeGreaterThanOrEqual(3000)
  expect(segments).toMatchObject([{ event_type: 'reading_segment', chapter_id: chapter!.id, metadata: { seq: 1 } }])
})

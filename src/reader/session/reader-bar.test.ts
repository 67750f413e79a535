import { effect } from '@preact/signals'
import { beforeEach, expect, it } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { closeReader, openReader, startReaderDevice, until } from './test-reader'

const book = works().find(({ access, translations, chapters }) => {
  return access === 'free' && !translations && chapters().length > 2
})!
const chapters = book.chapters()

let server: LocalServer
beforeEach(async () => {
  server = createLocalServer()
  await startReaderDevice(server.fetch)
})

it('stays where it was let go while the chapter is on its way, and leads back', async () => {
  const reader = openReader(book.id)
  const { bar, core } = reader
  await until(() => expect(core.pages.position.value?.chapterId).toBe(chapters[0]!.id))
  server.next('/api/v1/reader/chapters', { delayMs: 30 })
  const seen: number[] = []
  const stop = effect(() => void seen.push(bar.ratio.value))
  const goal = (chapters.length - 0.5) / chapters.length
  await bar.jumpTo(goal)
  await until(() => expect(core.pages.position.value?.chapterId).toBe(chapters.at(-1)!.id))
  stop()
  expect(seen.slice(1).every((ratio) => Math.abs(ratio - goal) < 0.5 / chapters.length)).toBe(true)

  expect(bar.canReturn.value).toBe(true)
  bar.return()
  await until(() => expect(core.pages.position.value?.chapterId).toBe(chapters[0]!.id))
  await closeReader(reader)
})

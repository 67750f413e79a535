import { expect, it, vi } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { createLocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import { openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

it('leads to the very words that were found', async () => {
  await signInTestReader(await startReaderDevice(createLocalServer().fetch))
  const { search, core } = openReader(idOf('work', 'leeks'))
  await until(() => expect(core.chapter.value).not.toBeNull())
  search.prepare()
  search.session.query.value = 'torch'
  await search.session.searchNow()
  const { items } = search.session.answer.value!
  expect(items.length).toBeGreaterThan(1)
  for (const found of items.slice(-2)) {
    await search.jumpTo(found)
    await until(() => {
      const { chapterId, anchor } = core.pages.position.value!
      const { body } = core.pages.find(chapterId)!.paragraphs[anchor.paragraphIndex]!
      expect([chapterId, body.slice(anchor.charStart)]).toEqual([found.chapterId, expect.stringMatching(/^torch/i)])
    })
  }
})

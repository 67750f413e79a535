import { expect, it } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import { openReader, startReaderDevice, until } from './test-reader'

it('shows a chosen wording before the reader turns to its chapter, also after the original has changed', async () => {
  const book = works().find(({ language, access, translations, chapters }) => {
    return language === 'zh-Hans' && access === 'free' && translations?.en === 'ready' && chapters().length > 1
  })!
  const server = createLocalServer()
  let version = 1
  const storage = await startReaderDevice(async (request) => {
    const answer = await server.fetch(request)
    const body = await answer.text()
    return new Response(body.replaceAll('"source_version":1', `"source_version":${version}`) || null, answer)
  })
  await signInTestReader(storage)
  const next = book.chapters()[1]!.id
  const { userId } = server.state.accounts.byIdentifier('reader')!
  const variant = { id: 'v1', userId, chapterId: next, first: 0, last: 0, styleKey: 'plain', instruction: '' }
  server.state.variants.set('v1', { ...variant, round: 1, base: ['Fog.'], startedAt: 0, isChosen: true })
  const { core } = openReader(book.id, { contentLocale: 'en' })
  const isChosenShown = async () => {
    await until(() => expect(core.pages.find(next)?.sourceVersion).toBe(version))
    await until(() => expect(core.pages.find(next)?.paragraphs[0]?.body).toMatch(/〕Fog\.$/))
  }
  await isChosenShown()
  version = 2
  await core.refresh.chapter(next)
  await isChosenShown()
  expect(core.chapter.value?.chapterId).toBe(book.chapters()[0]!.id)
})

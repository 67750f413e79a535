import { afterEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../../server/local-server'
import { signInTestReader } from '../../../common/test-device'
import { startReaderDevice } from '../../../reader/session/test-reader'
import { HomeController } from '../home-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let home: HomeController | null = null
afterEach(() => {
  home?.close()
  vi.useRealTimers()
})

/** What the edition puts before each paragraph, and cards leave out. */
const indent = '\u3000\u3000'

async function openCard({ asGuest = false } = {}) {
  const server = createLocalServer()
  const storage = await startReaderDevice(async (request) => {
    const answer = await server.fetch(request)
    if (!request.url.includes('/trial')) return answer
    const indented = (await answer.text()).replaceAll('"body":"', `"body":"${indent}`)
    return new Response(indented, answer)
  })
  if (!asGuest) await signInTestReader(storage)
  home = new HomeController()
  const actions = await home.bringTools()
  const words = await actions.bringWords()
  const trial = await vi.waitFor(() => {
    const { current } = home!.trials
    expect(current?.pages.chapter.value).toBeTruthy()
    return current!
  })
  const { chapterId, paragraphs } = trial.pages.chapter.value!
  const { body, paragraphIndex } = paragraphs.find((paragraph) => paragraph.body.length > 8)!
  const selection = { chapterId, spans: [{ paragraphIndex, start: 1, end: 6 }] }
  const { marksFor, selectionActions } = words.of(trial)
  return { server, selection, selected: body.slice(1, 6), marksFor, menu: () => selectionActions(selection) }
}

it('explains words where the server has them, and marks them where the card shows them', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { server, selection, selected, menu, marksFor } = await openCard()
  menu().explain!.onTap!()
  const path = '/api/v1/reader/explanations'
  await vi.waitFor(() => expect(server.log.some((asked) => asked.path === path)).toBe(true))
  vi.setSystemTime(Date.now() + 5000)
  expect(server.log.find((asked) => asked.path === path)!.body).toMatchObject({
    surface: 'home_preview',
    start_offset: 1 + indent.length,
    selected_text: selected,
  })
  await vi.waitFor(() => expect(marksFor(selection.chapterId)).toMatchObject([{ start: 1, end: 6 }]), { timeout: 5000 })
})

it('offers a guest nothing that needs an account', async () => {
  const { menu } = await openCard({ asGuest: true })
  const offered = Object.entries(menu()).flatMap(([name, action]) => (action ? [name] : []))
  expect(offered).not.toContain('explain')
  expect(offered).toContain('share')
})

import { beforeEach, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from '../local-server'
import { askAs } from '../test-client'

let server: LocalServer
let ask: ReturnType<typeof askAs>
beforeEach(() => {
  server = createLocalServer()
  ask = askAs(server, 'lin-wan')
})

const workCalled = async (title: string) =>
  (await ask('GET', 'author/works')).json.find((work: { title: string }) => work.title === title)

it('gives readers at once what an author changes, and only in this world', async () => {
  const { work_id, row_version } = await workCalled('纸船客栈')
  const path = `author/works/${work_id}`
  await ask('PATCH', path, { title: '客栈', expected_version: row_version })
  expect((await ask('PATCH', path, { title: '又一次', expected_version: row_version })).status).toBe(409)
  const { json: detail } = await ask('GET', path)
  const chapter = detail.chapters[1]
  const revisions = `${path}/chapters/${chapter.chapter_id}/revisions`
  const [first] = (await ask('GET', revisions)).json
  const words = { title: '敲窗', body: '第一段。\n第二段。' }
  const { json: revision } = await ask('POST', revisions, { ...words, expected_revision_no: first.revision_no })
  const read = async () => (await askAs(server, null)('GET', `reader/chapters/${chapter.chapter_id}`)).json
  expect((await read()).title).toBe('敲窗的不是鱼')
  await ask('POST', `${revisions}/${revision.revision_id}/submit`)
  const { title, paragraphs } = await read()
  expect([title, ...paragraphs.map(({ body }: { body: string }) => body)]).toEqual(['敲窗', '第一段。', '第二段。'])
  expect((await askAs(server, null)('GET', `reader/works/${work_id}`)).json.title).toBe('客栈')
  expect((await askAs(createLocalServer(), null)('GET', `reader/works/${work_id}`)).json.title).toBe('纸船客栈')
})

it('shows drafts to their author only, until they are published', async () => {
  const { work_id } = await workCalled('没有伞的街')
  const asReader = () => askAs(server, null)('GET', `reader/works/${work_id}`)
  expect((await asReader()).status).toBe(404)
  await ask('POST', `author/works/${work_id}/submit`)
  const { json } = await asReader()
  expect(json.title).toBe('没有伞的街')
  expect(
    (await askAs(server, null)('GET', `reader/chapters/${json.chapters[0].chapter_id}`)).json.paragraphs.length,
  ).toBe(1)
  await ask('POST', 'reader/ratings', { work_id, rating: 5 })
  await ask('POST', 'reader/progress', { work_id, chapter_id: json.chapters[0].chapter_id, offset: 0 })
  await ask('POST', `author/works/${work_id}/archive`)
  expect((await asReader()).status).toBe(404)
  // Whoever has read it still gets the rest of what they did.
  const lists = ['reader/ratings', 'reader/reading-stats/weekly'].map((path) => ask('GET', path))
  expect((await Promise.all(lists)).map(({ status }) => status)).toEqual([200, 200])
  const revisions = `author/works/${work_id}/chapters/${json.chapters[0].chapter_id}/revisions`
  const [{ revision_no }] = (await ask('GET', revisions)).json
  expect((await ask('POST', revisions, { title: '伞', body: '伞', expected_revision_no: revision_no })).status).toBe(
    409,
  )
})

import { expect, it } from 'vitest'
import { createLocalServer } from '../local-server'
import { askAs } from '../test-client'

it.each([
  ['Lovely.', 'published', true],
  ['Lovely. #pending', 'pending', false],
  ['Lovely. #rejected', 'rejected', false],
])('shows "%s" as %s, in the list: %s', async (text, status, isSeen) => {
  const server = createLocalServer()
  const [own, other] = [askAs(server, 'lin-wan'), askAs(server, 'newcomer')]
  const { work_id, chapter_id } = (await own('GET', 'reader/chapters/night-post-1')).json
  const place = { work_id, chapter_id, paragraph_id: '', paragraph_index: 2 }
  const said = (await own('POST', 'reader/paragraph-comments', { ...place, body: text })).json
  expect(said.status).toBe(status)

  const list = `reader/works/${work_id}/paragraph-comments?chapter_id=${chapter_id}`
  const find = async (ask: typeof own) =>
    (await ask('GET', list)).json.some(({ comment_id }: { comment_id: string }) => comment_id === said.comment_id)
  expect([await find(own), await find(other)]).toEqual([isSeen, isSeen])
  const submissions = `reader/comment-submissions?target_type=paragraph_comment&chapter_id=${chapter_id}`
  expect((await own('GET', submissions)).json.items.length).toBe(isSeen ? 0 : 1)
  expect((await other('DELETE', `reader/paragraph-comments/${said.comment_id}`)).status).toBe(403)
})

it('counts for a work what is said of its chapters', async () => {
  const ask = askAs(createLocalServer(), 'lin-wan')
  const { work_id, chapter_id } = (await ask('GET', 'reader/chapters/night-post-1')).json
  const count = async () => (await ask('GET', `reader/works/${work_id}`)).json.stats.comment_count
  const before = await count()
  const { comment_id } = (await ask('POST', 'reader/chapter-comments', { work_id, chapter_id, body: 'Lovely.' })).json
  expect(await count()).toBe(before + 1)
  await ask('DELETE', `reader/chapter-comments/${comment_id}`)
  expect(await count()).toBe(before)
})

import { expect, it } from 'vitest'
import { createLocalServer } from '../local-server'
import { askAs } from '../test-client'

it.each([
  ['Lovely.', 'published', true],
  ['Lovely. #pending', 'pending', false],
  ['Lovely. #rejected', 'rejected', false],
])('shows "%s" as %s, to others: %s', async (text, status, isSeen) => {
  const server = createLocalServer()
  const [own, other] = [askAs(server, 'lin-wan'), askAs(server, 'newcomer')]
  const { work_id, chapter_id } = (await own('GET', 'reader/chapters/night-post-1')).json
  const place = { work_id, chapter_id, paragraph_id: '', paragraph_index: 2 }
  const { comment_id } = (await own('POST', 'reader/paragraph-comments', { ...place, body: text })).json

  const list = `reader/works/${work_id}/paragraph-comments?chapter_id=${chapter_id}`
  const find = async (ask: typeof own) =>
    (await ask('GET', list)).json.find((comment: { comment_id: string }) => comment.comment_id === comment_id)
  expect((await find(own)).status).toBe(status)
  expect((await find(other)) !== undefined).toBe(isSeen)
  const submissions = `reader/comment-submissions?target_type=paragraph_comment&chapter_id=${chapter_id}`
  expect((await own('GET', submissions)).json.items.length).toBe(isSeen ? 0 : 1)
  expect((await other('DELETE', `reader/paragraph-comments/${comment_id}`)).status).toBe(403)
})

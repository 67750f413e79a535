/*
 * Runs the home, glance, shelf, essay and user APIs against the local server, and checks how an
 * essay is read from raw JSON. Before each test the English texts are provided and a new signed-in
 * client is made, which the tests share through `http`. The last two tests need no requests: they
 * call the `ReaderEssay` model directly.
 */
import { beforeEach, expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { provideTexts } from '../../text/provide-texts'
import { ReaderEssay } from '../essays/essay'
import { ReaderEssayApi } from '../essays/reader-essay-api'
import { ReaderActivityApi } from '../shelf/reader-activity-api'
import { signedInHttp } from '../test-account'
import { ReaderUserApi } from '../users/reader-user-api'
import { ReaderGlanceApi } from './reader-glance-api'
import { ReaderHomeApi } from './reader-home-api'

let http: ReturnType<typeof signedInHttp>

beforeEach(async () => {
  await provideTexts('en')
  http = signedInHttp(createLocalServer())
})

it('reads the feeds of home and shelf', async () => {
  const [home, glance, feed] = await Promise.all([
    new ReaderHomeApi(http).home().ask(),
    new ReaderGlanceApi(http).glance().ask(),
    new ReaderActivityApi(http).feed().ask(),
  ])
  expect([home.works.length > 0, glance.works.length > 0, feed.items.length > 0]).toEqual([true, true, true])
  expect(home.works[0]?.work.firstChapterId).toBeTruthy()
})

it('leads from an essay to who wrote it, and lets a reader like and answer', async () => {
  const essays = new ReaderEssayApi(http)
  // Relies on the local server's home feed having at least one essay; the `!` below would
  // otherwise hide an undefined.
  const [first] = (await new ReaderHomeApi(http).home().ask()).essays
  const essay = await essays.detail(first!.essayId).ask()
  const author = await new ReaderUserApi(http).profile(essay.author.userId).ask()
  expect(author.displayName).toBe(essay.author.displayName)
  // Asks for the opposite of the state just read, so the test holds whether or not the essay was
  // liked before.
  expect(await essays.setLiked(essay.essayId, !essay.liked)).toMatchObject({ liked: !essay.liked })
  const comment = await essays.createComment(essay.essayId, 'Yes!')
  const { items } = await essays.comments(essay.essayId).ask()
  expect(items.some(({ commentId }) => commentId === comment.commentId)).toBe(true)
})

// The second and third rows differ only in the status, so it is " PENDING", despite its space and
// capitals, that forbids editing.
it.each([
  [{ is_owner: true, status: 'rejected' }, true],
  [{ is_owner: true, status: ' PENDING', first_published_at: '2026-01-02T00:00:00Z' }, false],
  [{ is_owner: true, first_published_at: '2026-01-02T00:00:00Z' }, true],
  [{}, false],
])('lets the essay %o be edited: %s', (json, expected) => {
  expect(ReaderEssay(json).canEdit).toBe(expected)
})

// Three of five blocks remain. The texts are trimmed and joined with an empty line between them;
// the picture without data and the type "Text" with a capital don't count.
it('takes an essay for what it holds', () => {
  const image = { image_id: 'i', url: 'https://x.example/i' }
  const { blocks, plainText, images } = ReaderEssay({
    blocks: [
      { type: 'text', text: ' one ' },
      { type: 'image', image },
      { type: 'image', image: {} },
      { type: 'Text', text: 'no' },
      { type: 'text', text: 'two' },
    ],
  })
  expect([blocks.length, plainText, images.length]).toEqual([3, 'one\n\ntwo', 1])
})

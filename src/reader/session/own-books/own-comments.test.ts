import { beforeEach, expect, it, vi } from 'vitest'
import { idOf } from '../../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import type { ReaderNotificationDestination } from '../../../api/notifications/reader-notification-api'
import { CommentSheetController } from '../../../common/comments/reader-paragraph-comment-sheet'
import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { signInTestReader } from '../../../common/test-device'
import { behaviorTracker } from '../../../core/behavior'
import { provide } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { closeReader, openOwnReader, startReaderDevice, until } from '../test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const ownBook = idOf('own-book', 'ferry-log')
const unitId = idOf('own-unit', 'ferry-log-01')
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startReaderDevice(server.fetch))
})

async function open(options: PersonalLibraryReaderArgs['options'] = {}) {
  const reader = openOwnReader(ownBook, { unitId, ...options })
  await until(() => expect([reader.hasText.value, reader.comments.isOffered.value]).toEqual([true, true]))
  return reader
}

const nowhere: ReaderNotificationDestination = {
  ...{ kind: 'personal_library', workId: '', chapterId: null, paragraphId: null, paragraphIndex: null, commentId: '' },
  ...{ collectionId: '', booklistId: '', discussionId: null, replyId: null, essayId: null, userId: '' },
}
const top = () => navigator.top.peek()?.controller
const second = { chapterId: unitId, spans: [{ paragraphIndex: 1, start: 0, end: 8 }] }

it('ties what is said of a translated paragraph to the original, and counts it in both', async () => {
  const reader = await open()
  const counts = () => reader.core.chapter.value?.paragraphs.map(({ commentCount }) => commentCount).slice(0, 3)
  reader.translations.select({ view: 'translated', locale: 'zh-Hans' })
  await until(() => expect(reader.core.chapter.value?.unit.view).toBe('translated'))
  reader.comments.openParagraph(reader.comments.badgeOf(second)!, second)
  await (top() as CommentSheetController).comments.submit('Same boat, other river.')
  await until(() => expect(counts()).toEqual([0, 1, 0]))
  reader.translations.select({ view: 'source', locale: null })
  await until(() => expect(reader.core.chapter.value?.unit.view).toBe('source'))
  expect(counts()).toEqual([0, 1, 0])
})

it('brings the new text when the words have changed that somebody wants to speak of', async () => {
  const reader = await open()
  const { ownBooks, accounts } = server.state
  const book = ownBooks.required(accounts.byIdentifier('reader')!, ownBook)
  const units = book.units.map((unit) => ({
    ...unit,
    body: unit.body.replace('Tuesday. No wind.', 'Tuesday. A storm.'),
  }))
  ownBooks.put({ ...book, units })
  reader.comments.openParagraph(reader.comments.badgeOf(second)!, second)
  const sheet = top() as CommentSheetController
  sheet.comments.draft.value = 'No wind at all?'
  await sheet.comments.submit()
  await until(() => expect(reader.core.chapter.value?.paragraphs[1]?.body).toContain('A storm.'))
  expect(top()).not.toBeInstanceOf(CommentSheetController)
  // What was written waits there.
  reader.comments.openParagraph(reader.comments.badgeOf(second)!)
  const { comments } = top() as CommentSheetController
  expect(comments.draft.value).toBe('No wind at all?')
  expect(await comments.submit()).toBe('published')
})

it('shows the reply that somebody was told of, behind the comment that it answers', async () => {
  const first = await open()
  first.comments.openParagraph(first.comments.badgeOf(second)!, second)
  const written = (top() as CommentSheetController).comments
  await written.submit('Who was on board?')
  const commentId = written.comments.items.value[0]!.commentId
  const reply = await written.source.reply(commentId, 'Nobody.')
  navigator.pop()
  await closeReader(first)

  const commentDestination = { ...nowhere, workId: ownBook, chapterId: unitId, commentId, replyId: reply.replyId }
  await open({ openCommentsMode: 'unit', commentDestination })
  await until(() => expect(top()).toBeInstanceOf(CommentSheetController))
  const sheet = top() as CommentSheetController
  const { comments, replies } = sheet
  expect([comments.target.paragraphIndex, sheet.focusedReplyId]).toEqual([1, reply.replyId])
  await until(() => expect(replies?.comments.items.value.map(({ body }) => body)).toEqual(['Nobody.']))
  // In what they open next, nobody misses it.
  sheet.closeReplies()
  comments.openReplies(comments.comments.items.value[0]!)
  expect(sheet.focusedReplyId).toBeNull()
})

it('leads back to the others from a comment that is gone, with what was begun as an answer', async () => {
  const reader = await open()
  reader.comments.openParagraph(reader.comments.badgeOf(second)!, second)
  const { comments } = top() as CommentSheetController
  await comments.submit('Who was on board?')
  const [comment] = comments.comments.items.value
  await comments.source.remove(comment!.commentId)
  comments.openReplies(comment!).draft.value = 'Nobody.'
  await until(() => expect([comments.replies.value, comments.comments.items.value]).toEqual([null, []]))
  expect(comments.draft.value).toBe('Nobody.')
})

it('reports nothing of what friends say to each other', async () => {
  const track = vi.fn()
  provide(behaviorTracker, { track, collectionEnabled: true, setCollectionEnabled: () => {} })
  const reader = await open()
  reader.comments.openParagraph(reader.comments.badgeOf(second)!, second)
  const { comments } = top() as CommentSheetController
  await comments.submit('Who was on board?')
  expect(await comments.openReplies(comments.comments.items.value[0]!).submit('Nobody.')).toBe('published')
  expect(track.mock.calls.filter(([event]) => event === 'comment_post')).toEqual([])
})

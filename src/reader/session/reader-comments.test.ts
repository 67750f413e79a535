import { beforeEach, expect, it, vi } from 'vitest'
import { paragraphIdOf } from '../../../server/library/chapter'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import { CommentSheetController } from '../../common/comments/reader-paragraph-comment-sheet'
import { signInTestReader } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import { closeReader, openReader, startReaderDevice, until } from './test-reader'

const work = works().find(({ name }) => name === 'dear-former-tenant')!
const chapterId = work.chapters()[0]!.id
const translated = works().find(
  ({ language, access, translations }) => language === 'zh-Hans' && access === 'free' && translations?.en === 'ready',
)!

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await signInTestReader(await startReaderDevice(createLocalServer().fetch))
})

it.each([
  ['original', work, 'zh-Hans'],
  ['translation with a wording of their own', translated, 'en'],
])('counts on at a paragraph as soon as somebody writes there: %s', async (_, { id, chapters }, contentLocale) => {
  const chapterId = chapters()[0]!.id
  const reader = openReader(id, { chapterId, contentLocale })
  await until(() => expect(reader.core.pages.position.value).not.toBeNull())
  const { paragraphs, locale, sourceVersion } = reader.core.chapter.peek()!
  const paragraphIndex = paragraphs.findIndex(({ commentCount }) => commentCount === 0)
  if (contentLocale === 'en') {
    const place = { paragraphStart: paragraphIndex, paragraphEnd: paragraphIndex }
    const selections = [{ variantId: 'own', ...place, paragraphs: ['Who?'] }]
    reader.retranslation.session.choices.set(chapterId, locale, { sourceVersion, selections })
    await until(() => expect(reader.core.chapter.value?.paragraphs[paragraphIndex]?.body).toBe('Who?'))
  }
  const badges = () =>
    reader.core.pages.chapters.value
      .flatMap(({ pages }) => pages.flatMap((page) => page.commentBadges))
      .filter((badge) => badge.paragraphIndex === paragraphIndex)
      .map(({ commentCount }) => commentCount)
  await until(() => expect(reader.core.pages.chapters.value[0]!.pages.at(-1)?.isChapterEnd).toBe(true))
  expect(badges()).toEqual([])

  const spans = [{ paragraphIndex, start: 0, end: 1 }]
  reader.comments.openParagraph(reader.comments.badgeOf({ chapterId, spans })!)
  const { comments } = navigator.top.peek()!.controller as CommentSheetController
  await comments.submit('Who is it?')
  await until(() => expect(badges()).toEqual([1]))
  await comments.remove(comments.comments.items.peek()[0]!.commentId)
  await until(() => expect(badges()).toEqual([]))
  await closeReader(reader)
})

it('opens the comments on a chapter for who came for them, once', async () => {
  const reader = openReader(work.id, { chapterId, showComments: true })
  const top = () => navigator.top.peek()?.controller
  await until(() => expect(top()).toBeInstanceOf(CommentSheetController))
  navigator.pop()
  reader.turns.openNextChapter()
  reader.turns.openPreviousChapter()
  await until(() => expect(reader.core.chapter.value?.chapterId).toBe(chapterId))
  expect(top()).not.toBeInstanceOf(CommentSheetController)
  await closeReader(reader)
})

it('opens the comments on a paragraph for who came for an answer there', async () => {
  const bookmarkPosition = ReaderBookmarkPosition({ paragraph_index: 2 })
  const reader = openReader(work.id, { chapterId, bookmarkPosition, showComments: true })
  const top = () => navigator.top.peek()?.controller as CommentSheetController
  await until(() => expect(top().comments?.target.paragraphId).toBe(paragraphIdOf(chapterId, 2)))
  await closeReader(reader)
})

import { render } from 'preact'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ReaderParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import { find, provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { PageController } from '../../navigation/page-controller'
import { testHttp } from '../../net/test-http'
import { reduceMotion } from '../../platform/test-browser'
import { i18nService } from '../../text/i18n-service'
import '../../ui/theme/theme'
import { workChapterComments } from './chapter-comment-source'
import { openCommentEditSheet } from './comment-edit-sheet'
import { ReaderChapterCommentStore } from './reader-chapter-comment-store'
import { ReaderParagraphCommentSheet } from './reader-paragraph-comment-sheet'

const host = document.body.appendChild(document.createElement('div'))
const place = {
  workId: 'w',
  chapterId: 'c',
  paragraphId: 'p',
  paragraphIndex: 0,
  paragraphBody: '',
  sourceVersion: null,
}
const comment = { comment_id: 'k', paragraph_id: 'p', user_id: 'u', body: 'What a lamp' }
const answers: Record<string, unknown> = {
  'paragraph-comments': [
    { ...comment, reply_count: 1 },
    ...['second', 'third'].map((id) => ({ ...comment, comment_id: id, body: `The ${id}` })),
  ],
  replies: [{ reply_id: 'r', user_id: 'v', body: 'Indeed' }],
  'comment-submissions': { items: [] },
}
const answer = async ({ url }: Request) => Response.json(answers[new URL(url).pathname.split('/').at(-1)!])
const api = new ReaderParagraphCommentApi(testHttp(answer))

beforeAll(async () => {
  reduceMotion('reduce')
  await find(i18nService).ensureInitialized('en')
  // Nobody has signed in.
  provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'test'))
})
afterAll(() => reduceMotion(''))

beforeEach(() => {
  navigator.show({ kind: 'dialog', view: () => null })
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
})

afterEach(() => {
  for (const entry of navigator.entries.peek()) navigator.remove(entry)
  render(null, host)
})

const openSheet = () =>
  void ReaderParagraphCommentSheet.show(
    new ReaderChapterCommentStore(new PageController(), {}, workChapterComments(api)).ofParagraph({
      ...place,
      knownCount: 1,
    }),
  )
const sheets = () => navigator.entries.value.filter(({ kind }) => kind === 'sheet').length

it('leads back from the replies to the list, and only then out of the sheet', async () => {
  openSheet()
  await userEvent.click(page.getByText('1 reply'))
  await expect.element(page.getByText('Indeed')).toBeVisible()
  navigator.back()
  await expect.element(page.getByText('1 reply')).toBeVisible()
  navigator.back()
  expect(sheets()).toBe(0)
})

it('lets no guest into the field, and invites them to sign in instead', async () => {
  openSheet()
  await expect.element(page.getByText('What a lamp')).toBeVisible()
  const field = document.querySelector<HTMLElement>('[data-key=comment-input] textarea')!
  field.focus()
  expect(document.activeElement).not.toBe(field)
  await userEvent.click(page.getByRole('button', { name: 'Say something about this paragraph' }))
  await expect.element(page.getByText('Sign in to comment')).toBeVisible()
})

it('takes any length in the edit sheet, but saves only what fits, counted as readers count', async () => {
  const saved: string[] = []
  const result = openCommentEditSheet('🪔🪔', 3, async (text) => {
    saved.push(text)
    return 'published'
  })
  const save = page.getByRole('button', { name: 'Save' })
  const field = page.getByRole('textbox')
  await userEvent.fill(field, '🪔🪔🪔🪔')
  await expect.element(page.getByText('4/3')).toBeVisible()
  await expect.element(save).toBeDisabled()
  await userEvent.fill(field, '🪔🪔🪔  ')
  await userEvent.click(save)
  expect([await result, saved]).toEqual(['published', ['🪔🪔🪔']])
})

it('brings all comments, though not in its first frame', async () => {
  reduceMotion('')
  openSheet()
  await expect.element(page.getByText('The third')).toBeVisible()
})

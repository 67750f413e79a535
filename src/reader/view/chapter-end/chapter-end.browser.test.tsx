import { batch, signal } from '@preact/signals'
import { render } from 'preact'
import { afterEach, beforeAll, expect, it } from 'vitest'
import type { ReaderParagraphCommentSession } from '../../../common/comments/reader-paragraph-comment-session'
import { find } from '../../../core/registry'
import { Failure } from '../../../platform/failure'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { ReaderChapterEnd } from './chapter-end'

const host = document.body.appendChild(document.createElement('div'))
host.style.width = '350px'
const isLoading = signal(false)
const failure = signal<Failure | null>(new Failure('offline'))
const session = { commentCount: signal(0), featured: signal([]), comments: { isLoading, failure } }

const show = (room: number) =>
  render(
    <ReaderChapterEnd
      title=""
      session={session as unknown as ReaderParagraphCommentSession}
      onComments={() => {}}
      hasNext
      room={room}
    />,
    host,
  )
const comment = () => host.querySelector<HTMLElement>('[data-part=comment]')!

beforeAll(() => find(i18nService).ensureInitialized('en'))
afterEach(() => render(null, host))

it('keeps within the page when what stands for the comments grows', async () => {
  show(1000)
  const { offsetTop, offsetHeight } = comment()
  show(offsetTop + offsetHeight)
  expect(comment().hidden).toBe(false)
  batch(() => {
    failure.value = null
    isLoading.value = true
  })
  await expect.poll(() => comment().ariaHidden).toBe('true')
  expect(comment().hidden).toBe(true)
})

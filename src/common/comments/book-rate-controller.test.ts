import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerRatingApi } from '../../api/ratings/reader-rating-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { find } from '../../core/registry'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { workCommentCountSession } from '../works/work-comment-counts'
import { BookRateController, type KnownRating } from './book-rate-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const reviewsPath = '/api/v1/reader/work-comments'
let server: LocalServer
let workId: string

const reviewsOf = () => find(readerWorkApi).workReviews(workId, 20).ask()

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  for (const { id, access } of works()) {
    workId = id
    if (access === 'withdrawn') continue
    const { myRating, myReview } = await reviewsOf()
    if (!myRating && !myReview) break
  }
})

async function open(known?: KnownRating) {
  const controller = new BookRateController(workId, known)
  controller.pickStars(4)
  await vi.waitFor(() => expect(controller.canPublish.value).toBe(true), { interval: 1 })
  return controller
}

const sent = () => server.log.filter(({ method, path }) => method !== 'GET' && path.startsWith(reviewsPath))

it('sends stars alone, then a review, and then finds both again instead of writing a second one', async () => {
  expect(await (await open()).publish()).toBe('none')
  const second = await open()
  second.text.value = ' 值得再读一遍 '
  expect(await second.publish()).toBe('published')
  expect(find(workCommentCountSession).countFor(workId, 10)).toBe(11)

  const third = new BookRateController(workId)
  await vi.waitFor(() => expect(third.review.value?.standing).toBe('published'), { interval: 1 })
  expect([third.stars.value, third.text.value]).toEqual([4, '值得再读一遍'])
  third.pickStars(5)
  expect([await third.publish(), sent().length]).toEqual(['published', 1])
  third.text.value = '第三遍也值得'
  await third.publish()
  const { myRating, myReview } = await reviewsOf()
  expect([myRating, myReview?.body, sent().map(({ method }) => method)]).toEqual([5, '第三遍也值得', ['POST', 'PUT']])
})

it('leaves the stars of another device alone when only the words change', async () => {
  const first = await open()
  first.text.value = '值得'
  await first.publish()
  const second = new BookRateController(workId)
  await vi.waitFor(() => expect([second.stars.value, second.text.value]).toEqual([4, '值得']), { interval: 1 })
  await find(readerRatingApi).rate(workId, 2)
  second.text.value = '不值得'
  expect([await second.publish(), (await reviewsOf()).myRating]).toEqual(['published', 2])
})

it('writes one review when the answer to the first attempt gets lost', async () => {
  const controller = await open()
  controller.text.value = '只说一遍'
  server.next(reviewsPath, { drop: 'answer' })
  expect(await controller.publish()).toBe('published')
  expect(sent().map(({ method }) => method)).toEqual(['POST'])
  const again = await open()
  again.text.value = '再说一遍'
  again.onWritten()
  server.next('/api/v1/reader', { drop: 'request', times: 'always' })
  expect([await inNoTime(again.publish), again.sending.words]).toEqual([null, expect.stringMatching(/./)])
  server.recover()
  const later = new BookRateController(workId)
  expect([later.stars.value, later.text.value]).toEqual([4, '再说一遍'])
})

it('keeps what the reader did before the server told of an earlier review', async () => {
  const first = await open()
  first.text.value = '旧话 #pending'
  expect(await first.publish()).toBe('pending')
  const second = new BookRateController(workId)
  second.pickStars(1)
  second.onWritten()
  await vi.waitFor(() => expect(second.review.value?.standing).toBe('new'), { interval: 1 })
  expect([second.stars.value, second.text.value, second.canPublish.value]).toEqual([1, '', false])
})

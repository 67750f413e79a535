import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import type { BookReviewsController } from './book-reviews-controller'
import * as reviewsPage from './book-reviews-page'

it('orders reviews by likes without moving the one that is liked, and shows those with some number of stars', async () => {
  const { id } = works().find(({ name }) => name === 'drum-still-beating')!
  const page = async () => reviewsPage
  await signInTestReader(await startTestDevice(createLocalServer().fetch, { '/book-detail/reviews': page }))
  const controller = await openTestPage<BookReviewsController>('/book-detail/reviews', new BookDetailArguments(id))
  const { session, reviews, stars } = controller
  await vi.waitFor(() => expect(reviews.value.length).toBeGreaterThan(1), { interval: 1 })
  const likes = () => reviews.value.map(({ likeCount }) => likeCount)
  expect(likes()).toEqual(likes().sort((a, b) => b - a))

  const last = reviews.value.at(-1)!
  session.comments.update(last.reviewId, (review) => ({ ...review, likeCount: 1000 }))
  expect(likes().at(-1)).toBe(1000)
  controller.selectSort('latest')
  controller.selectSort('mostHelpful')
  expect(likes()[0]).toBe(1000)

  stars.value = last.rating
  expect(new Set(reviews.value.map(({ rating }) => rating))).toEqual(new Set([last.rating]))
})

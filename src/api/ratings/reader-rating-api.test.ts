import { expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { newReaderId, signedInHttp } from '../test-account'
import { ReaderRatingApi, ReaderRatingItem } from './reader-rating-api'

it('keeps one rating a work', async () => {
  const api = new ReaderRatingApi(signedInHttp(createLocalServer(), newReaderId))
  await api.rate('lamp-river', 3)
  await api.rate('lamp-river', 5)
  expect(await api.list().ask()).toMatchObject([{ title: '灯河夜话', myRating: 5 }])
})

it.each([
  [4, 4],
  ['4.5', 4.5],
  ['abc', null],
  ['', null],
])('reads the stars %j', (my_rating, expected) => {
  expect(ReaderRatingItem({ my_rating, updated_at: ' ' })).toMatchObject({
    myRating: expected,
    updatedAt: null,
  })
})

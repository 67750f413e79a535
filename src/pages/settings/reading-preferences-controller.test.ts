import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import type { ReadingPreferencesController } from './reading-preferences-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const route = '/profile/settings/reading-preferences'
let server: LocalServer
let page: ReadingPreferencesController

const account = () => server.state.accounts.byId(testReader.userId)!
const taste = () => server.state.tastes.of(account())

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { [route]: () => import('./reading-preferences-page') }))
  page = await openTestPage<ReadingPreferencesController>(route)
  await vi.waitFor(() => expect(page.profile.value).not.toBeNull())
})

it('takes several likes in a row, also when another device has changed some since', async () => {
  const [one, two, three] = [...page.interests.value!.keys]
  server.state.tastes.set(account(), { ...taste(), dislikes: [three!], revision: taste().revision + 3 })
  await Promise.all([page.toggleLike(one!), page.toggleLike(two!)])
  expect([taste().likes, taste().dislikes, page.saveFailed.value]).toEqual([[one, two], [three], false])
  await page.toggleLike(one!)
  expect([taste().likes, page.isLiked(one!), page.isLiked(two!)]).toEqual([[two], false, true])
})

it('shows no dislike of what the reader likes now', async () => {
  const [one] = [...page.interests.value!.keys]
  server.state.tastes.set(account(), { ...taste(), dislikes: [one!] })
  await page.load()
  expect(page.dislikes.value.map(({ key }) => key)).toEqual([one])
  await page.toggleLike(one!)
  expect([page.dislikes.value, page.isLiked(one!), page.isDisliked(one!)]).toEqual([[], true, false])
  await page.toggleDislike(one!)
  expect([taste().likes, taste().dislikes]).toEqual([[], [one]])
})

it('mutes what the server took from the reading, and says when it could not', async () => {
  const tag = page.profile.value!.inferred[0]!
  await page.toggleMuted(tag)
  expect([taste().muted, page.isMuted(tag)]).toEqual([[tag.key], true])
  server.next('/api/v1/reader/recommendation-profile/muted-tags/', { status: 403 })
  await page.toggleMuted(tag)
  expect([page.isMuted(tag), page.saveFailed.value]).toEqual([true, true])
})

import { expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { blankPage, startTestDevice } from '../../common/test-device'
import { ApplicationController } from './application-controller'
import { tabPages } from './tab-page'

vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))

const tokens = { accessToken: 'a', expiresAt: '', refreshToken: 'r', refreshExpiresAt: '' }
const shelf = () => tabPages.shelf.current.peek()?.controller
const nextShelf = (former?: object) => vi.waitFor(() => expect(shelf() ?? former).not.toBe(former))

it('shows each account its own shelf, made at the first visit', async () => {
  const storage = await startTestDevice(createLocalServer().fetch, { '/home': blankPage, '/shelf': blankPage })
  storage.saveAuthToken({ userId: 'user-1', ...tokens })
  const controller = new ApplicationController()
  expect(shelf()).toBeUndefined()
  controller.selectDestination('library')
  await nextShelf()
  const first = shelf()!
  storage.clearAccessToken()
  expect(shelf()).toBe(first)

  storage.saveAuthToken({ userId: 'user-2', ...tokens })
  expect(first.isClosed).toBe(true)
  await nextShelf(first)
  storage.clearAuthToken()
  expect([shelf(), controller.isInvitation('shelf'), controller.isInvitation('home')]).toEqual([undefined, true, false])
  controller.close()
})

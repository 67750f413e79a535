import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../server/local-server'
import { testReader } from '../api/test-account'
import { blankPage, signInTestReader, startTestDevice } from '../common/test-device'
import type { LocalStorageService } from '../core/storage/local-storage-service'
import { navigator } from '../navigation/navigator'
import { VarnelToast } from '../ui/toast/varnel-toast'
import { handleSessionExpired } from './session-expiry'

const toast = vi.spyOn(VarnelToast, 'show').mockImplementation(() => {})
let storage: LocalStorageService

beforeEach(async () => {
  toast.mockClear()
  const pages = { '/login': blankPage, '/explore': blankPage, '/profile/my-ratings': blankPage }
  storage = await startTestDevice(createLocalServer().fetch, pages)
  await signInTestReader(storage)
})

async function expireOn(page: '/explore' | '/profile/my-ratings') {
  void navigator.push(page)
  handleSessionExpired(storage)
  handleSessionExpired(storage)
  expect([storage.hasStoredSession, navigator.currentRoute]).toEqual([false, page])
  await new Promise((resolve) => setTimeout(resolve, 1))
  return navigator.pages.map(({ name }) => name)
}

it('lets the reader stay where guests may be', async () => {
  expect(await expireOn('/explore')).toEqual(['/', '/explore'])
  expect(toast).toHaveBeenCalledOnce()
})

it('offers the way back to an account page through signing in', async () => {
  expect(await expireOn('/profile/my-ratings')).toEqual(['/', '/login'])
  expect(navigator.topPage.value?.args).toEqual({
    destination: { name: '/profile/my-ratings', args: undefined },
    options: { expectedUserId: testReader.userId },
  })
})

it('leaves a reader alone who has signed in again', async () => {
  void navigator.push('/profile/my-ratings')
  handleSessionExpired(storage)
  await signInTestReader(storage)
  await new Promise((resolve) => setTimeout(resolve, 1))
  expect(navigator.currentRoute).toBe('/profile/my-ratings')
})

import { expect, it } from 'vitest'
import { VarnelImageCache } from '../core/image-cache'
import { LocalStorageService } from '../core/storage/local-storage-service'
import { memoryDevice } from '../core/storage/memory-device'
import { keepPicturesPerAccount } from './picture-cache'

const tokens = { accessToken: 'a', expiresAt: '', refreshToken: 'r', refreshExpiresAt: '' }

it('changes the store of pictures with the account, not with its tokens', async () => {
  const storage = await LocalStorageService.open(memoryDevice(), 'beta.test')
  keepPicturesPerAccount(storage, 'beta.test')
  const stores = [VarnelImageCache.manager]
  const changes = [
    () => storage.saveAuthToken({ userId: 'user-1', ...tokens }),
    () => storage.clearAccessToken(),
    () => storage.saveAuthToken({ userId: 'user-2', ...tokens }),
    () => storage.clearAuthToken(),
  ]
  for (const change of changes) {
    change()
    stores.push(VarnelImageCache.manager)
  }
  expect(stores.map((store) => stores.indexOf(store))).toEqual([0, 1, 1, 3, 4])
})

import { expect, it, vi } from 'vitest'
import { PlatformCredentialVault } from './secure-storage'

it('gives up pictures on a full device rather than credentials', async () => {
  const pictures = `varnel_images.${crypto.randomUUID()}`
  await caches.open(pictures)
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  const vault = new PlatformCredentialVault()
  await vault.write('test', 'newest')
  expect([await vault.read('test'), await caches.has(pictures)]).toEqual(['newest', false])
  put.mockRestore()
})

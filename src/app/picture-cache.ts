import { computed, effect } from '@preact/signals'
import { sha256Hex } from '../core/digest'
import { VarnelImageCache } from '../core/image-cache'
import type { LocalStorageService } from '../core/storage/local-storage-service'
import { PictureStore } from '../platform/picture-store'

/** Each account keeps its own copies of pictures; new tokens for the same one change nothing. */
export function keepPicturesPerAccount(storage: LocalStorageService, storageNamespace: string): void {
  const account = computed(() => {
    storage.authRevision.value
    return storage.userId ?? 'anonymous'
  })
  effect(() => {
    VarnelImageCache.manager = new PictureStore(`varnel_images.${storageNamespace}.${sha256Hex(account.value)}`)
  })
}

import { computed, effect, type ReadonlySignal } from '@preact/signals'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import type { ReaderResume } from '../../core/storage/reader-resume'
import { navigator } from '../../navigation/navigator'
import type { PageController } from '../../navigation/page-controller'
import { listenToLifecycle } from '../../platform/app-lifecycle'

/**
 * A book counts as being read after this time, in milliseconds: one that was only looked into isn't opened again at the
 * next start.
 */
const settleTime = 3000

/**
 * Remembers on the device which reader was in front when the app went away, for the next start to open it again.
 * Returns a function that stops it.
 */
export function keepReaderResume(
  reader: PageController,
  target: ReaderResume,
  hasText: ReadonlySignal<boolean>,
): () => void {
  const storage = find(localStorageService)
  const isInFront = computed(() => navigator.topPage.value?.controller === reader)
  const isReading = computed(() => isInFront.value && hasText.value)
  const save = () => isReading.peek() && storage.saveReaderResume(target)
  const stopFollowing = effect(() => {
    if (!isReading.value) return
    const timer = setTimeout(save, settleTime)
    return () => {
      clearTimeout(timer)
      storage.saveReaderResume(null)
    }
  })
  const stopListening = listenToLifecycle({ paused: save })
  return () => {
    stopFollowing()
    stopListening()
  }
}

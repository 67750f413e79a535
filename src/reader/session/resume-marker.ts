import { computed, effect, signal } from '@preact/signals'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import type { ReaderResume } from '../../core/storage/reader-resume'
import { navigator } from '../../navigation/navigator'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import type { BookReader } from './book-reader'
import { isDenial } from './reader-access'

/**
 * A book counts as being read after this time, in milliseconds: one that was only looked into isn't opened again at the
 * next start.
 */
const settleTime = 3000

/**
 * Remembers on the device which reader was in front when the app went away, for the next start to open it again.
 * Returns a function that stops it.
 */
export function keepReaderResume(reader: BookReader, target: ReaderResume): () => void {
  const storage = find(localStorageService)
  /** Stays while a chapter is on its way or doesn't come: the reader is still in the book. */
  const hasRead = signal(false)
  const stopReading = effect(() => {
    const failure = reader.core.failure.value
    if (reader.hasText.value) hasRead.value = true
    else if (failure && isDenial(failure)) hasRead.value = false
  })
  const isInFront = computed(() => navigator.topPage.value?.controller === reader)
  const isReading = computed(() => isInFront.value && hasRead.value)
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
    stopReading()
    stopFollowing()
    stopListening()
  }
}

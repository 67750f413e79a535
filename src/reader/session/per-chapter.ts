import { computed, type ReadonlySignal } from '@preact/signals'
import type { ReaderText } from '../engine/values/reader-text'
import type { ReaderPages } from './reader-pages'

/**
 * Works something out for each open chapter: anew only when its text or a signal that was read has changed, and not when
 * a page turns or comes anew. `none` is for chapters that aren't open.
 */
export function perChapter<T, Chapter extends ReaderText>(
  pages: ReaderPages<Chapter>,
  work: (chapter: Chapter) => T,
  none: T,
): (chapterId: string) => T {
  const values = new Map<string, ReadonlySignal<T>>()
  return (chapterId) => {
    let value = values.get(chapterId)
    if (!value) {
      const chapter = computed(() => pages.textShown(chapterId))
      value = computed(() => (chapter.value ? work(chapter.value) : none))
      values.set(chapterId, value)
    }
    return value.value
  }
}

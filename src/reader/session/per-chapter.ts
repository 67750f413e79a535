import { computed, type ReadonlySignal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderPages } from './reader-pages'

type Chapter = ReaderChapterResponse

/**
 * Works something out for each open chapter: anew only when its text or a signal that was read has changed, and not when
 * a page turns or comes anew. `none` is for chapters that aren't open.
 */
export function perChapter<T>(pages: ReaderPages, work: (chapter: Chapter) => T, none: T): (chapterId: string) => T {
  const values = new Map<string, ReadonlySignal<T>>()
  return (chapterId) => {
    let value = values.get(chapterId)
    if (!value) {
      const chapter = computed(() => pages.chapters.value.find((slice) => slice.chapterId === chapterId)?.item)
      value = computed(() => (chapter.value ? work(chapter.value) : none))
      values.set(chapterId, value)
    }
    return value.value
  }
}

import type { ReaderTextPage } from '../values/text-page'

/** A page's place in its chapter, counted from 1. */
export interface ReaderPageNumber {
  readonly current: number
  readonly total: number
}

export function readerPageNumber(
  pageAt: (index: number) => ReaderTextPage | null,
  index: number,
): ReaderPageNumber | null {
  const page = pageAt(index)
  if (!page) return null
  let total = page.index + 1
  while (pageAt(index - page.index + total)?.chapterId === page.chapterId) total++
  return { current: page.index + 1, total }
}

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
  let last = page
  for (
    let next = pageAt(index + 1);
    next?.chapterId === page.chapterId;
    next = pageAt(index + 1 + last.index - page.index)
  )
    last = next
  return { current: page.index + 1, total: last.index + 1 }
}

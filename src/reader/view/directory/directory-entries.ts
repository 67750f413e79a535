import {
  chapterDisplayNumbers,
  type ReaderWorkChapter,
  type ReaderWorkTocSubItem,
} from '../../../api/works/reader-work'
import type { ReaderDirectoryEntry } from './directory-rows'

/** Where an entry inside a chapter leads. */
export interface ReaderDirectorySpot {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly sourceOffset: number
}

interface Texts {
  /** For the marks of a printed edition's pages; null leaves these out. */
  readonly printedPage: ((label: string) => string) | null
}

const onlyOfChapters = { readingMinutes: null, isLocked: false, groupTitle: null }

/** A work's chapters and what lies inside them, as lines of its table of contents. */
export function readerDirectoryEntries(chapters: readonly ReaderWorkChapter[], { printedPage }: Texts) {
  const numbers = chapterDisplayNumbers(chapters)
  const entries: ReaderDirectoryEntry[] = []
  const spots = new Map<string, ReaderDirectorySpot>()

  const addInside = (chapterId: string, parent: ReaderDirectoryEntry, items: readonly ReaderWorkTocSubItem[]) => {
    const inside = { ...parent, parentId: parent.id, depth: parent.depth + 1 }
    for (const [place, { kind, label, paragraphIndex, sourceOffset, children }] of items.entries()) {
      const isPrintedPage = kind === 'original_page'
      if (isPrintedPage && !printedPage) continue
      const title = isPrintedPage && printedPage ? printedPage(label) : label
      const entry = { ...inside, id: `${parent.id}/${place}`, title, ...onlyOfChapters }
      entries.push(entry)
      spots.set(entry.id, { chapterId, paragraphIndex, sourceOffset: sourceOffset ?? 0 })
      addInside(chapterId, entry, children)
    }
  }

  for (const { chapterId, title, locale, readingMinutes, locked, groupTitle, subItems } of chapters) {
    const place = { id: chapterId, number: numbers.get(chapterId) ?? 0, parentId: null, depth: 0 }
    const entry = { ...place, title, locale, readingMinutes, isLocked: locked, groupTitle }
    entries.push(entry)
    if (subItems.length > 0) addInside(chapterId, entry, subItems)
  }
  return { entries, spots }
}

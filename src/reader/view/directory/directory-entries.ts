import type { ReaderWorkChapter, ReaderWorkTocSubItem } from '../../../api/works/reader-work'
import type { ReaderDirectoryEntry } from './directory-rows'

/** Where an entry inside a chapter leads. */
export interface ReaderDirectorySpot {
  readonly chapterId: string
  readonly paragraphIndex: number
  readonly sourceOffset: number
}

interface Options {
  /** What is printed before each title. */
  readonly displayNumbers: ReadonlyMap<string, number>
  /** For the marks of a printed edition's pages; null leaves these out. */
  readonly printedPage: ((label: string) => string) | null
}

const onlyOfChapters = { readingMinutes: null, isLocked: false, groupTitle: null }

/** A work's chapters and what lies inside them, as lines of its table of contents. */
export function readerDirectoryEntries(
  chapters: readonly ReaderWorkChapter[],
  { displayNumbers, printedPage }: Options,
) {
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
    const number = displayNumbers.get(chapterId) ?? 0
    const words = { title, locale, readingMinutes, isLocked: locked, groupTitle }
    const entry = { ...words, id: chapterId, number, parentId: null, depth: 0 }
    entries.push(entry)
    if (subItems.length > 0) addInside(chapterId, entry, subItems)
  }
  return { entries, spots }
}

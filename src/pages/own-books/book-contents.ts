import type { PersonalLibraryReadingState, PersonalLibraryUnitSummary } from '../../api/own-books/library-book'

type Units = readonly PersonalLibraryUnitSummary[]

/** A book's chapters, and which of them the reader is in. */
export interface BookContents {
  /** Title page, contents and the like, before the text begins. */
  readonly frontMatter: Units
  readonly body: Units
  /** Among all chapters; -1 when the reader hasn't begun. */
  readonly currentIndex: number
  /** How much of that chapter is read, from 0 to 1. */
  readonly currentFraction: number
}

export function bookContents(units: Units, place: PersonalLibraryReadingState | null): BookContents {
  // A book of nothing else has no front matter either.
  const begin = Math.max(
    0,
    units.findIndex(({ boilerplate }) => !boilerplate),
  )
  const currentIndex = place?.unitId ? units.findIndex(({ unitId }) => unitId === place.unitId) : -1
  // The place counts for the whole book, as if all chapters were equally long.
  const fraction = currentIndex < 0 ? 0 : (place?.progressRatio ?? 0) * units.length - currentIndex
  return {
    frontMatter: units.slice(0, begin),
    body: units.slice(begin),
    currentIndex,
    currentFraction: Math.min(1, Math.max(0, fraction)),
  }
}

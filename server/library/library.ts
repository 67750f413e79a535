import { namesIn, once } from './files'
import { chapterName } from './ids'
import { type ChapterEntry, readSeries, readWork, type Work } from './work'

export interface PlacedChapter {
  readonly work: Work
  readonly entry: ChapterEntry
}

/** Everything that is to be had in the library, read from its folders when first asked for. */
export const works = once((): readonly Work[] => namesIn('works').flatMap((name) => readWork(name) ?? readSeries(name)))

const worksById = once(() => new Map(works().flatMap((work) => [[work.id, work] as const, [work.name, work] as const])))

function chaptersOf(some: readonly Work[]): ReadonlyMap<string, PlacedChapter> {
  const places = new Map<string, PlacedChapter>()
  for (const work of some) {
    for (const entry of work.chapters()) {
      places.set(entry.id, { work, entry }).set(chapterName(work.name, entry.no), { work, entry })
    }
  }
  return places
}

const writtenChapters = once(() => chaptersOf(works().filter(({ made }) => !made)))
// Thousands of chapters that are looked through only for an id that no other chapter has.
const madeChapters = once(() => chaptersOf(works().filter(({ made }) => made)))

// Answers name things by their ids only. Whoever types an address by hand may use the name of the folder.
export const workOf = (idOrName: string): Work | null => worksById().get(idOrName) ?? null
export const chapterOf = (idOrName: string): PlacedChapter | null =>
  writtenChapters().get(idOrName) ?? madeChapters().get(idOrName) ?? null

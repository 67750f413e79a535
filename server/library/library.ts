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

const chaptersById = once(() => {
  const places = new Map<string, PlacedChapter>()
  for (const work of works()) {
    for (const entry of work.chapters()) {
      places.set(entry.id, { work, entry }).set(chapterName(work.name, entry.no), { work, entry })
    }
  }
  return places
})

// Answers name things by their ids only. Whoever types an address by hand may use the name of the folder.
export const workOf = (idOrName: string): Work | null => worksById().get(idOrName) ?? null
export const chapterOf = (idOrName: string): PlacedChapter | null => chaptersById().get(idOrName) ?? null

import { AsyncLocalStorage } from 'node:async_hooks'
import { namesIn, once } from './files'
import { chapterName } from './ids'
import { type ChapterEntry, readSeries, readWork, type Work } from './work'

export interface PlacedChapter {
  readonly work: Work
  readonly entry: ChapterEntry
}

/** By their ids, the works that authors have changed since the start, as readers get them; null for those that are gone. */
export type ChangedWorks = ReadonlyMap<string, Work | null>

/** Where the world keeps them whose request is being answered: so whoever looks into the library finds them too. */
export const presentWorld = new AsyncLocalStorage<{ readonly changedWorks: ChangedWorks }>()

const nothingChanged: ChangedWorks = new Map()
const changedWorks = () => presentWorld.getStore()?.changedWorks ?? nothingChanged

/** Everything that lies in the folders, read when first asked for. */
const allWorks = once(() => namesIn('works').flatMap((name) => readWork(name) ?? readSeries(name)))
const firstWorks = once(() => allWorks().filter(({ standing }) => !standing))

/** What only their authors see. */
export const hiddenWorks = once(() => allWorks().filter(({ standing }) => standing))

const merged = new WeakMap<ChangedWorks, readonly Work[]>()

/** Everything that is to be had in the library. */
export function works(): readonly Work[] {
  const changed = changedWorks()
  if (changed.size === 0) return firstWorks()
  const known = merged.get(changed)
  if (known) return known
  const untouched = firstWorks().filter(({ id }) => !changed.has(id))
  const all = [...[...changed.values()].flatMap((work) => work ?? []), ...untouched]
  merged.set(changed, all)
  return all
}

const worksById = once(
  () => new Map(firstWorks().flatMap((work) => [[work.id, work] as const, [work.name, work] as const])),
)

function chaptersOf(some: readonly Work[]): ReadonlyMap<string, PlacedChapter> {
  const places = new Map<string, PlacedChapter>()
  for (const work of some) {
    for (const entry of work.chapters()) {
      places.set(entry.id, { work, entry }).set(chapterName(work.name, entry.no), { work, entry })
    }
  }
  return places
}

const writtenChapters = once(() => chaptersOf(firstWorks().filter(({ made }) => !made)))
// Thousands of chapters that are looked through only for an id that no other chapter has.
const madeChapters = once(() => chaptersOf(firstWorks().filter(({ made }) => made)))

// Answers name things by their ids only. Whoever types an address by hand may use the name of the folder.
export function workOf(idOrName: string): Work | null {
  const work = worksById().get(idOrName) ?? null
  const changed = changedWorks().get(work?.id ?? idOrName)
  return changed === undefined ? work : changed
}

export function chapterOf(idOrName: string): PlacedChapter | null {
  const changed = changedWorks()
  for (const work of changed.values()) {
    const entry = work?.chapters().find(({ id, no }) => id === idOrName || chapterName(work.name, no) === idOrName)
    if (work && entry) return { work, entry }
  }
  const place = writtenChapters().get(idOrName) ?? madeChapters().get(idOrName)
  return place && !changed.has(place.work.id) ? place : null
}

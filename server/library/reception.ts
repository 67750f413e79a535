import { chancesOf } from './ids'
import type { Work } from './work'

/** How many read, keep and rate a work: made-up numbers for the many readers that the library has no files of. */
export interface Reception {
  readonly readers: number
  readonly onShelves: number
  /** How many gave one star, two stars, up to five. */
  readonly stars: readonly number[]
  /** Days since it came out. */
  readonly age: number
}

/** False for works that are put together by rule: they only fill long lists, and nothing recommends them. */
export const isKnown = ({ renown = 1 }: Pick<Work, 'renown'>): boolean => renown > 0.1

export function receptionOf({ name, renown = 1 }: Pick<Work, 'name' | 'renown'>): Reception {
  const chance = chancesOf(`reception-${name}`)
  const readers = Math.round(renown * 10 ** (1.5 + 4 * chance()))
  const share = 0.55 + 0.4 * chance()
  const ratings = Math.round(readers * (0.01 + 0.06 * chance()))
  // A binomial distribution over one to five stars, so that ratings gather around their average as real ones do.
  const hump = [1, 4, 6, 4, 1].map((ways, good) => ways * share ** good * (1 - share) ** (4 - good))
  return {
    readers,
    onShelves: Math.round(readers * (0.05 + 0.2 * chance())),
    stars: hump.map((part) => Math.round(part * ratings)),
    age: Math.round(3 + 700 * chance() ** 2) + (renown < 1 ? 700 : 0),
  }
}

import { chancesOf } from './ids'
import type { Work } from './work'

/** How a work is doing among readers whom nobody has written. */
export interface Reception {
  readonly readers: number
  readonly onShelves: number
  readonly comments: number
  /** How many gave one star, two stars, up to five. */
  readonly stars: readonly number[]
  /** Days since it came out. */
  readonly age: number
}

/** Those made by rule only fill long lists; nobody is led to them. */
export const isKnown = ({ renown = 1 }: Pick<Work, 'renown'>): boolean => renown > 0.1

export function receptionOf({ name, renown = 1 }: Pick<Work, 'name' | 'renown'>): Reception {
  const chance = chancesOf(`reception-${name}`)
  const readers = Math.round(renown * 10 ** (1.5 + 4 * chance()))
  const share = 0.55 + 0.4 * chance()
  const ratings = Math.round(readers * (0.01 + 0.06 * chance()))
  // How often four throws at that chance come out none, once, up to four times: the hump that ratings have.
  const hump = [1, 4, 6, 4, 1].map((ways, good) => ways * share ** good * (1 - share) ** (4 - good))
  return {
    readers,
    onShelves: Math.round(readers * (0.05 + 0.2 * chance())),
    comments: Math.round(readers * 0.08 * chance()),
    stars: hump.map((part) => Math.round(part * ratings)),
    age: Math.round(3 + 700 * chance() ** 2) + (renown < 1 ? 700 : 0),
  }
}

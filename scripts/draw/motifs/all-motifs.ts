import { creatures } from './creatures.ts'
import { home } from './home.ts'
import { lights } from './lights.ts'
import type { Motif, Motifs } from './motif.ts'
import { nature } from './nature.ts'
import { people } from './people.ts'
import { things } from './things.ts'
import { waterAndWays } from './water-and-ways.ts'

export const motifs: Motifs = { ...lights, ...waterAndWays, ...home, ...creatures, ...nature, ...things, ...people }

const callers = new Map(
  Object.entries(motifs).flatMap(([name, motif]) => [name, ...motif.words.split(' ')].map((word) => [word, name])),
)

/** The names of the motifs that a line of plain English calls for, in the order of its words. */
export function motifsIn(idea: string): Motif[] {
  const words = idea
    .toLowerCase()
    .replaceAll('’s', '')
    .split(/[^\p{L}’-]+/u)
  const called = words.flatMap(
    (word) => callers.get(word) ?? word.split('-').flatMap((part) => callers.get(part) ?? []),
  )
  return [...new Set(called)].map(motif)
}

/** The stock motifs that a drawing shows by `<use href="#bicycle" .../>`. */
export const symbolsFor = (drawing: string) =>
  [...new Set(drawing.match(/(?<=<use href="#)\w+/g))]
    .map((name) => `<symbol id="${name}" viewBox="0 0 100 100" overflow="visible">${motif(name).drawing}</symbol>`)
    .join('')

export function motif(name: string): Motif {
  const found = motifs[name]
  if (!found) throw new Error(`There is no motif "${name}"; there are ${Object.keys(motifs).join(', ')}.`)
  return found
}

import { dataOf, namesIn, once } from './files'
import { idOf } from './ids'

/** What the file of a person says. */
export interface PersonFile {
  readonly name: string
  readonly language: string
  readonly about: string
  /** Where they live; nobody has to say. */
  readonly place?: string
  /** The genres they like best. */
  readonly reads: readonly string[]
  readonly writes?: boolean
  /** How they speak of books, whichever these are: each review stands under one of them. */
  readonly reviews?: readonly { readonly stars: number; readonly text: string }[]
  readonly remarks?: readonly string[]
  readonly replies?: readonly string[]
  /** What their portrait should show, for who draws it. */
  readonly picture?: string
}

export interface Person extends PersonFile {
  readonly id: string
  /** Of their file. */
  readonly slug: string
}

export const people = once((): readonly Person[] =>
  namesIn('people')
    .filter((file) => file.endsWith('.yaml'))
    .flatMap((file) => {
      const slug = file.slice(0, -'.yaml'.length)
      const person = dataOf<PersonFile>('people', file)
      return person ? { ...person, about: person.about.trim(), slug, id: idOf('person', slug) } : []
    }),
)

const peopleById = once(() => new Map(people().flatMap((it) => [[it.id, it] as const, [it.slug, it] as const])))

export const personOf = (idOrSlug: string): Person | null => peopleById().get(idOrSlug) ?? null

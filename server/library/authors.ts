import { once } from './files'
import { idOf } from './ids'
import { works } from './library'
import { type Person, people, personOf } from './people'
import type { Work } from './work'

const authorId = (name: string) => people().find((person) => person.name === name)?.id ?? idOf('author', name)

/** Authors who are here for their books only: whoever publishes or has claimed one, and is not among the people. */
const authors = once((): ReadonlyMap<string, Person> => {
  const own = works().filter((work) => work.attribution === 'claimed' && !personOf(authorId(work.author)))
  return new Map(
    own.map(({ author: name, language, genres: reads }) => {
      const id = authorId(name)
      return [id, { id, slug: id, name, language, about: '', reads, writes: true }]
    }),
  )
})

/** Anybody who has a page of their own. */
export const anybody = (id: string): Person | null => personOf(id) ?? authors().get(id) ?? null

/** Who gets the comments, the followers and the tips for a work; none for one that nobody has claimed. */
export function publisherOf({ published_by, attribution, author }: Work): Person | null {
  if (published_by) return personOf(published_by)
  return attribution === 'claimed' ? anybody(authorId(author)) : null
}

export const worksOf = (id: string): readonly Work[] => works().filter((work) => publisherOf(work)?.id === id)

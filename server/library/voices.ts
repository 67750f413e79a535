import type { Post, PostKind } from '../posts'
import { booklistPosts } from './booklists'
import { firstEssays } from './essays'
import { dataOf, namesIn, once } from './files'
import { chancesOf, chapterIdOf, idOf, pick } from './ids'
import { works } from './library'
import { fillings } from './made-chapters'
import { type Person, people } from './people'
import { isKnown, receptionOf } from './reception'
import { daysAgo } from './times'
import type { Work } from './work'

const languageOf = (tag: string) => tag.slice(0, 2)

const isReaderOf = ({ language, published_by }: Work, person: Person) =>
  languageOf(person.language) === languageOf(language) && person.slug !== published_by

/** Who would read the work: those of its language, those who like such books first. */
const readersOf = (work: Work): readonly Person[] =>
  people()
    .filter((person) => isReaderOf(work, person))
    .sort(
      (a, b) =>
        Number(b.reads.some((it) => work.genres.includes(it))) - Number(a.reads.some((it) => work.genres.includes(it))),
    )

interface Place {
  readonly kind: PostKind
  readonly place: string
  readonly paragraphIndex?: number
}

function saying(by: Person, body: string, where: Place, age: number, more: Partial<Post> = {}): Post {
  const place = `${where.place}/${where.paragraphIndex ?? ''}/${more.parentId ?? ''}`
  const id = more.id ?? idOf('post', `${place}/${by.slug}/${body}`)
  // An id looks as if it had come about by chance, and so do the likes that are read out of it.
  const likes = Math.floor(60 * (Number.parseInt(id.slice(0, 4), 16) / 0x10000) ** 3)
  const base = { userId: by.id, body, locale: by.language, likes, status: 'published' as const }
  return { ...base, ...where, createdAt: daysAgo(age), ...more, id }
}

/** Everybody puts each of their reviews under one book, and says each of their remarks once. */
function ownReviews(): readonly Post[] {
  const taken = new Set<string>()
  return people().flatMap((person) => {
    const fitting = works().filter((work) => work.access !== 'withdrawn' && isKnown(work) && isReaderOf(work, person))
    const chance = chancesOf(`reviews-${person.slug}`)
    return (person.reviews ?? []).flatMap(({ stars, text }) => {
      const left = fitting.filter(({ name }) => !taken.has(`${person.slug}/${name}`))
      if (left.length === 0) return []
      const work = pick(left, chance)
      taken.add(`${person.slug}/${work.name}`)
      const age = receptionOf(work).age * chance()
      const review = saying(person, text, { kind: 'work_comment', place: work.id }, age, { stars })
      return [review, ...answers(review, readersOf(work), chance)]
    })
  })
}

/** Up to four replies to the post. */
function answers(post: Post, readers: readonly Person[], chance: () => number): readonly Post[] {
  const speakers = readers.filter(({ id }) => id !== post.userId && chance() < 0.3)
  const { kind, place, paragraphIndex } = post
  const age = (Date.now() - Date.parse(post.createdAt)) / (24 * 3600_000)
  return speakers.slice(0, 4).map((speaker, index) => {
    const text = pick(speaker.replies ?? ['…'], chance)
    return saying(speaker, text, { kind, place, paragraphIndex }, age * (0.9 - 0.2 * index), { parentId: post.id })
  })
}

/** Written for one place in one work. */
interface WrittenComment {
  readonly chapter: number
  /** The first words of the paragraph it stands beside; without them it is on the whole chapter. */
  readonly at?: string
  /** What its author did with that paragraph later. */
  readonly text_since?: 'changed' | 'gone'
  readonly by: string
  readonly text: string
  readonly replies?: readonly { readonly by: string; readonly text: string }[]
}

function writtenComments(work: Work): readonly Post[] {
  if (!namesIn('works', work.name).includes('comments.yaml')) return []
  const written = dataOf<readonly WrittenComment[]>('works', work.name, 'comments.yaml') ?? []
  return written.flatMap(({ chapter, at, text_since, by, text, replies = [] }, index) => {
    const speaker = people().find(({ slug }) => slug === by)
    const entry = work.chapters().find(({ no }) => no === chapter)
    if (!speaker || !entry) return []
    const paragraphIndex = (entry.read()?.paragraphs ?? []).findIndex(({ body }) => at && body.startsWith(at))
    const isOnChapter = paragraphIndex < 0 && text_since !== 'gone'
    const where: Place = isOnChapter
      ? { kind: 'chapter_comment', place: entry.id }
      : { kind: 'paragraph_comment', place: entry.id, paragraphIndex: paragraphIndex < 0 ? undefined : paragraphIndex }
    const post = saying(speaker, text, where, 20 - index / 2, { textSince: text_since })
    const said = replies.flatMap((reply, place) => {
      const person = people().find(({ slug }) => slug === reply.by)
      return person ? saying(person, reply.text, where, 19 - index / 2 - place / 3, { parentId: post.id }) : []
    })
    return [post, ...said]
  })
}

/** As many remarks on a paragraph as its author wants to see there. */
function countedComments(work: Work): readonly Post[] {
  return work.chapters().flatMap(({ no, read }) => {
    if (work.made) return []
    const place = chapterIdOf(work.name, no)
    const readers = readersOf(work)
    const speakers = readers.length > 2 ? readers : people()
    return (read()?.paragraphs ?? []).flatMap(({ comment_count }, paragraphIndex) => {
      const where: Place = { kind: 'paragraph_comment', place, paragraphIndex }
      const chance = chancesOf(`${place}-${paragraphIndex}`)
      return Array.from({ length: comment_count }, (_, index) => {
        const speaker = pick(speakers, chance)
        const texts = speaker.remarks ?? []
        const text = texts[Math.floor(index / speakers.length)] ?? fillings(remarksFor(speaker), index, chance)
        return saying(speaker, text, where, 200 * chance() ** 2, {
          id: idOf('post', `${place}/${paragraphIndex}/${index}`),
        })
      })
    })
  })
}

const remarksFor = ({ language }: Person) => (language.startsWith('zh') ? 'remarks-zh' : 'remarks-en')

/** Remarks here and there on the first chapter of every book that nobody has written any for. */
function strayRemarks(work: Work): readonly Post[] {
  const entry = work.chapters()[0]
  const isWritten = namesIn('works', work.name).includes('comments.yaml')
  if (!entry || isWritten || work.made || work.access === 'withdrawn') return []
  const chance = chancesOf(`remarks-${work.name}`)
  const bodies = entry.read()?.paragraphs ?? []
  return readersOf(work).flatMap((person) => {
    if (chance() < 0.5 || !person.remarks || bodies.length === 0) return []
    const paragraphIndex = Math.floor(chance() * bodies.length)
    if (!bodies[paragraphIndex]!.body) return []
    const where: Place =
      chance() < 0.4
        ? { kind: 'chapter_comment', place: entry.id }
        : { kind: 'paragraph_comment', place: entry.id, paragraphIndex }
    const post = saying(person, pick(person.remarks, chance), where, receptionOf(work).age * chance())
    return [post, ...answers(post, readersOf(work), chance)]
  })
}

/** Under every essay somebody has an answer. */
const essayComments = (): readonly Post[] =>
  firstEssays().flatMap(({ id: place, userId, createdAt }) => {
    const chance = chancesOf(`comments-${place}`)
    const age = (Date.now() - Date.parse(createdAt)) / (24 * 3600_000)
    const language = people().find(({ id }) => id === userId)?.language ?? ''
    const readers = people().filter((it) => it.id !== userId && languageOf(it.language) === languageOf(language))
    return readers.flatMap((person, index) => {
      if (chance() < 0.6 || !person.replies) return []
      const post = saying(
        person,
        pick(person.replies, chance),
        { kind: 'essay_comment', place },
        age * (0.95 - index / 20),
      )
      return [post, ...(chance() < 0.4 ? answers(post, readers, chance).slice(0, 2) : [])]
    })
  })

const remarks = once(() => works().flatMap((work) => [...writtenComments(work), ...strayRemarks(work)]))

/** What the people of the library have said under its works, booklists and essays. */
const sayings: Readonly<Record<PostKind, () => readonly Post[]>> = {
  work_comment: once(ownReviews),
  collection_discussion_post: once(booklistPosts),
  essay_comment: once(essayComments),
  chapter_comment: once(() => remarks().filter(({ kind }) => kind === 'chapter_comment')),
  paragraph_comment: once(() => [
    ...remarks().filter(({ kind }) => kind === 'paragraph_comment'),
    ...works().flatMap(countedComments),
  ]),
}

export const firstPosts = (kind: PostKind): readonly Post[] => sayings[kind]()

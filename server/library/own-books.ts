import type { OwnBook, Unit } from '../own-books/own-books'
import type { Post, PostKind } from '../posts'
import { dataOf, namesIn, textOf } from './files'
import { idOf } from './ids'
import { titleIn } from './prose'
import { daysAgo } from './times'

/** What `book.yaml` says of a book that somebody has brought here. */
interface OwnBookFile {
  readonly title: string
  readonly author: string
  readonly language: string
  readonly owner: string
  readonly shared_with?: readonly string[]
  /** A review by the owner, for those who read it with them. */
  readonly owner_says?: string
  readonly days_ago: number
}

/** A translated chapter is there this long after the one before it; the first two are there from the start. */
const translationMs = 45_000

/** Books that people had brought before the server started. */
export const firstOwnBooks = (): readonly OwnBook[] =>
  namesIn('own-books').flatMap((name) => {
    const file = dataOf<OwnBookFile>('own-books', name, 'book.yaml')
    return file ? [bookOf(name, file)] : []
  })

/** What has been said of them. */
export const ownBookPosts = (kind: PostKind): readonly Post[] =>
  (kind === 'work_comment' ? namesIn('own-books') : []).flatMap((name) => {
    const { owner, owner_says: body, language, days_ago } = dataOf<OwnBookFile>('own-books', name, 'book.yaml') ?? {}
    if (!owner || !body) return []
    const [id, place] = [idOf('post', `own-book/${name}`), idOf('own-book', name)]
    const said = {
      userId: idOf('person', owner),
      body,
      locale: language ?? 'en',
      createdAt: daysAgo((days_ago ?? 1) - 1),
    }
    return [{ id, kind, place, ...said, status: 'published', likes: 0 }]
  })

function bookOf(name: string, { title, author, language: locale, owner, shared_with = [], days_ago }: OwnBookFile) {
  const files = namesIn('own-books', name)
  const start = Date.now()
  const chapterIn = (file: string) => {
    const [first = '', ...lines] = textOf('own-books', name, file).split('\n')
    return { title: titleIn(first), body: lines.join('\n').trim() }
  }
  const originals = files.filter((it) => /^\d+\.md$/.test(it))
  const units = originals.map((original, index): Unit => {
    const [no] = original.split('.')
    const translated = files.filter((it) => it.startsWith(`${no}.`) && it !== original)
    const readyAt = start + Math.max(0, index - 1) * translationMs
    return {
      id: idOf('own-unit', `${name}-${no}`),
      ...chapterIn(original),
      footnotes: [],
      isBoilerplate: no === '00',
      translations: Object.fromEntries(translated.map((it) => [it.split('.')[1]!, { ...chapterIn(it), readyAt }])),
    }
  })
  return {
    id: idOf('own-book', name),
    ownerId: idOf('person', owner),
    format: 'epub',
    digest: name,
    bytes: 100_000,
    title,
    author,
    locale,
    units,
    isCut: false,
    pictures: [],
    cover: null,
    version: 1,
    updatedAt: daysAgo(days_ago),
    isShared: shared_with.length > 0,
    recipients: shared_with.map((person) => ({
      id: idOf('share', `${name}-${person}`),
      userId: idOf('person', person),
      since: daysAgo(days_ago),
    })),
    invite: null,
  }
}

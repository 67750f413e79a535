/*
 * Turns the YAML files of booklists into the lists themselves and into the posts of their
 * discussions, and makes the bare private list that a reader starts with. Lists and posts are
 * built apart from the same `files`, and meet only through ids: both sides hand the same strings
 * to `idOf`, so a post's `place` is its list's id and a pinned id is that of the first post. Works
 * and people are looked up by the names in the files, and entries that aren't found are left out.
 * Ages are written in days and become times through `daysAgo`.
 */
import type { Post } from '../posts'
import { dataOf, namesIn, once } from './files'
import { chancesOf, idOf, pick } from './ids'
import { workOf, works } from './library'
import { fillings } from './made-chapters'
import { people, personOf } from './people'
import { daysAgo } from './times'

/**
 * The values are kept at run time and the type below is drawn from them, so a new state is added
 * here alone. Without `as const` on both parts the type would widen to any string.
 */
export const discussionStates = [
  ...(['not_open', 'pending', 'rejected', 'open'] as const),
  ...(['closed_by_owner', 'closed_by_operator', 'paused_not_public'] as const),
]
export type DiscussionState = (typeof discussionStates)[number]

/**
 * `by` is looked up with `personOf`; words whose speaker isn't found become no post.
 */
interface Said {
  readonly by: string
  readonly text: string
}

/** What the file of a booklist says. */
interface BooklistFile {
  readonly title: string
  /** A person, "official" for the platform's editors, or "ai". */
  readonly by: string
  /** Who had the AI make it. */
  readonly asked_by?: string
  readonly about: string
  /**
   * Passed over when `series` is set. `work` is a name for `workOf`, not an id.
   */
  readonly books?: readonly { readonly work: string; readonly why?: string }[]
  /** Every book of a series, in place of `books`. */
  readonly series?: string
  readonly tags: readonly string[]
  readonly visibility: 'public' | 'private'
  readonly discussion: DiscussionState
  readonly subscribers: number
  /**
   * Not shown as it stands: `firstBooklists` shortens a long age for `updatedAt`.
   */
  readonly days_ago: number
  readonly managers?: readonly string[]
  /** Asked to keep it as well, and still thinking about it. */
  readonly invited?: readonly string[]
  /**
   * A list with rules has its first post pinned, so that post must be the one that belongs on top.
   */
  readonly rules?: string
  /** The books that came last, and how many went. */
  readonly latest_change?: { readonly added: readonly string[]; readonly removed: number; readonly days_ago: number }
  /** An author's own list, where readers can give them coins. */
  readonly is_of_author?: boolean
  /**
   * Titles must differ within a list, as a notice's id is made from the slug and its title.
   */
  readonly notices?: readonly { readonly title: string; readonly text: string; readonly days_ago: number }[]
  readonly groups?: Readonly<Record<string, readonly string[]>>
  /**
   * Order matters: a post's id comes from its position, so one put in front changes the ids of
   * those after it.
   */
  readonly posts?: readonly (Said & {
    readonly has_title?: boolean
    readonly days_ago: number
    readonly replies?: readonly Said[]
  })[]
  /** How many replies nobody wrote stand under the first post. */
  readonly made_replies?: number
}

export interface Booklist {
  readonly id: string
  readonly title: string
  readonly description: string
  /** None for the platform's own. */
  readonly ownerId: string | null
  readonly isByAi: boolean
  readonly isOfAuthor: boolean
  readonly latestChange: { readonly added: readonly string[]; readonly removed: number; readonly at: string } | null
  readonly books: readonly { readonly workId: string; readonly reason: string | null }[]
  readonly tags: readonly string[]
  readonly visibility: 'public' | 'private'
  readonly discussion: DiscussionState
  readonly rules: string
  readonly pinnedPostId: string | null
  readonly managers: readonly string[]
  /** Asked to become one. */
  readonly invited: readonly string[]
  readonly notices: readonly {
    readonly id: string
    readonly title: string
    readonly body: string
    readonly at: string
    readonly editedAt?: string
  }[]
  readonly groups: readonly { readonly id: string; readonly name: string; readonly workIds: readonly string[] }[]
  /** Subscribers whom nobody knows by name. */
  readonly subscribers: number
  readonly updatedAt: string
}

/** A list that a reader has just made; nobody else sees it yet. */
export const newBooklist = (
  ownerId: string,
  made: Pick<Booklist, 'title' | 'description' | 'books' | 'isByAi'>,
): Booklist => ({
  ...made,
  id: crypto.randomUUID(),
  ownerId,
  isOfAuthor: false,
  latestChange: null,
  tags: [],
  visibility: 'private',
  discussion: 'not_open',
  rules: '',
  pinnedPostId: null,
  managers: [],
  invited: [],
  notices: [],
  groups: [],
  subscribers: 0,
  updatedAt: new Date().toISOString(),
})

/**
 * The slug is the file's name without its ending, "rain.yaml" giving "rain". Ids of the list, its
 * posts, notices and groups are all made from it, so renaming a file changes them all.
 */
const files = once(() =>
  namesIn('booklists')
    .filter((file) => file.endsWith('.yaml'))
    .flatMap((file) => {
      const list = dataOf<BooklistFile>('booklists', file)
      return list ? [{ slug: file.slice(0, -'.yaml'.length), list }] : []
    }),
)

/**
 * A series wins over `books` and gives no reasons. The hyphen in the prefix matters: "rain" takes
 * in "rain-1" but not "rainbow-1". Otherwise the written order stays, and a name without a work is
 * dropped.
 */
function booksIn({ books = [], series }: BooklistFile): Booklist['books'] {
  if (series) {
    const all = works().filter(({ name }) => name.startsWith(`${series}-`))
    return all.map(({ id }) => ({ workId: id, reason: null }))
  }
  return books.flatMap(({ work: name, why = null }) => {
    const work = workOf(name)
    return work ? { workId: work.id, reason: why } : []
  })
}

/**
 * Shared by `pinnedPostId` and `booklistPosts`, which must agree on it; ids of replies are built
 * on it in turn.
 */
const postId = (slug: string, index: number) => idOf('post', `${slug}/${index}`)

/**
 * Whoever asked the AI comes before `by` as owner, and an owner who isn't found leaves null. `??
 * []` inside `flatMap` drops unknown names instead of leaving holes. `updatedAt` takes the smaller
 * of the age and 3 plus a tenth of it: 2 days stay 2, while 100 become 13.
 */
export const firstBooklists = once((): readonly Booklist[] =>
  files().map(({ slug, list }) => ({
    id: idOf('booklist', slug),
    title: list.title,
    description: list.about,
    ownerId: personOf(list.asked_by ?? list.by)?.id ?? null,
    isByAi: list.by === 'ai',
    isOfAuthor: list.is_of_author === true,
    latestChange: list.latest_change
      ? {
          added: list.latest_change.added.flatMap((name) => workOf(name)?.id ?? []),
          removed: list.latest_change.removed,
          at: daysAgo(list.latest_change.days_ago),
        }
      : null,
    books: booksIn(list),
    tags: list.tags,
    visibility: list.visibility,
    discussion: list.discussion,
    rules: list.rules ?? '',
    pinnedPostId: list.rules ? postId(slug, 0) : null,
    managers: (list.managers ?? []).flatMap((person) => personOf(person)?.id ?? []),
    invited: (list.invited ?? []).flatMap((person) => personOf(person)?.id ?? []),
    notices: (list.notices ?? []).map(({ title, text, days_ago }) => ({
      id: idOf('notice', `${slug}/${title}`),
      title,
      body: text,
      at: daysAgo(days_ago),
    })),
    groups: Object.entries(list.groups ?? {}).map(([name, names]) => ({
      id: idOf('group', `${slug}/${name}`),
      name,
      workIds: names.flatMap((work) => workOf(work)?.id ?? []),
    })),
    subscribers: list.subscribers,
    updatedAt: daysAgo(Math.min(list.days_ago, 3 + list.days_ago / 10)),
  })),
)

/** What has been said in their discussions. */
export const booklistPosts = (): readonly Post[] =>
  files().flatMap(({ slug, list }) => {
    const place = idOf('booklist', slug)
    // Gives one post or none, as an array, so that `flatMap` can drop the missing. `age` is in
    // days, and `more` is spread last, so it wins over the fields before it.
    const write = (said: Said, id: string, age: number, more: Partial<Post> = {}): readonly Post[] => {
      const person = personOf(said.by)
      if (!person) return []
      // Squaring makes high numbers rarer: a draw of 0.5 gives 10 likes, one of 0.9 gives 32.
      const likes = Math.floor(40 * chancesOf(id)() ** 2)
      const base = {
        id,
        kind: 'collection_discussion_post',
        place,
        userId: person.id,
        locale: person.language,
      } as const
      return [{ ...base, body: said.text, likes, createdAt: daysAgo(age), status: 'published', ...more }]
    }
    return (list.posts ?? []).flatMap((post, index) => {
      const id = postId(slug, index)
      // Made replies go under the first post only, and after the written ones, whose positions and
      // so ids don't depend on how many are made.
      const made = index === 0 ? madeReplies(id, list.made_replies ?? 0) : []
      const replies = [...(post.replies ?? []), ...made]
      return [
        ...write(post, id, post.days_ago, { hasTitle: post.has_title }),
        ...replies.flatMap((reply, place) => {
          // Spreads replies evenly between the post and now, touching neither: four replies to a
          // post of 10 days are 8, 6, 4 and 2 days old. `place` is the reply's position here, not
          // the booklist's id.
          const age = post.days_ago * (1 - (place + 1) / (replies.length + 1))
          return write(reply, idOf('post', `${id}/${place}`), age, { parentId: id })
        }),
      ]
    })
  })

/**
 * Speaker and text draw in turn on one `chance` begun from the post's id, so changing the order of
 * the draws changes what is said. `by` holds a slug because `write` looks it up as it does a
 * written name.
 */
function madeReplies(id: string, count: number): readonly Said[] {
  const chance = chancesOf(id)
  const speakers = people().filter(({ language }) => language.startsWith('zh'))
  return Array.from({ length: count }, (_, index) => ({
    by: pick(speakers, chance).slug,
    text: fillings('chain', index, chance),
  }))
}

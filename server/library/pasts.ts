import type { Account } from '../accounts'
import { dataOf, namesIn, once } from './files'
import { lampRiverHighlights, madeHighlights } from './highlights'
import { chapterIdOf, idOf } from './ids'
import { workOf } from './library'
import { madeNotices } from './notices'
import { personOf } from './people'
import { daysAgo } from './times'

interface PastCoins {
  readonly paid?: number
  readonly given?: number
  readonly frozen?: boolean
}

/** What the file of somebody's past says; names are those of folders and files in the library. */
interface PastFile {
  readonly read?: readonly {
    readonly work: string
    readonly chapter: number
    readonly at: number
    readonly days_ago: number
  }[]
  readonly shelf?: readonly string[]
  readonly rated?: Readonly<Record<string, number>>
  readonly unlocked?: {
    readonly works?: readonly string[]
    readonly chapters?: Readonly<Record<string, readonly number[]>>
  }
  readonly coins?: PastCoins
  /** How many passages they have marked. */
  readonly highlights?: number
  /** How many things they have been told of, and how many of those they have not read. */
  readonly notices?: { readonly all: number; readonly unread: number }
  /** How many in a hundred posts they like. */
  readonly likes?: number
  /** Works that they say are theirs. */
  readonly claims?: readonly string[]
  readonly follows?: readonly string[]
  /** Which booklists they follow. */
  readonly booklists?: readonly string[]
  readonly blocks?: readonly string[]
}

/** A place that somebody has read up to, as a share of the chapter. */
export interface PastReading {
  readonly workId: string
  readonly chapterId: string
  readonly share: number
  readonly updatedAt: string
}

const worksIn = (names: readonly string[] = []) => names.flatMap((name) => workOf(name) ?? [])
const peopleIn = (slugs: readonly string[] = []) => slugs.flatMap((slug) => personOf(slug)?.id ?? [])

/** Coins that somebody has at the start were bought last week, or given to them when they came. */
function coinsOf(slug: string, { paid = 0, given = 0, frozen = false }: PastCoins = {}) {
  const received = (amount_credits: number, source_type: string, days: number) => ({
    transaction_id: idOf('coins', `${slug}-${source_type}`),
    transaction_type: 'grant',
    amount_credits,
    source_type,
    title: '',
    work_id: null,
    created_at: daysAgo(days),
  })
  const transactions = [received(paid, 'order', 6), received(given, 'present', 40)]
  return { paid, given, frozen, transactions: transactions.filter(({ amount_credits }) => amount_credits > 0) }
}

function readPast(slug: string) {
  const past = namesIn('pasts').includes(`${slug}.yaml`) ? (dataOf<PastFile>('pasts', `${slug}.yaml`) ?? {}) : {}
  const { works, chapters = {} } = past.unlocked ?? {}
  return {
    readings: (past.read ?? []).flatMap(({ work: name, chapter, at: share, days_ago }): readonly PastReading[] => {
      const work = workOf(name)
      return work
        ? [{ workId: work.id, chapterId: chapterIdOf(name, chapter), share, updatedAt: daysAgo(days_ago) }]
        : []
    }),
    shelf: worksIn(past.shelf).map(({ id }) => id),
    ratings: worksIn(Object.keys(past.rated ?? {})).map(({ id, name }, index) => ({
      workId: id,
      stars: past.rated![name]!,
      updatedAt: daysAgo(2 + 5 * index),
    })),
    opened: {
      works: worksIn(works).map(({ id }) => id),
      chapters: Object.entries(chapters).flatMap(([name, numbers]) => numbers.map((no) => chapterIdOf(name, no))),
    },
    coins: coinsOf(slug, past.coins),
    highlights: once(() => [
      ...(slug === 'lin-wan' ? lampRiverHighlights() : []),
      ...madeHighlights(slug, past.highlights ?? 0, personOf(slug)?.remarks ?? []),
    ]),
    notices: once(() => {
      const { all = 0, unread = 0 } = past.notices ?? {}
      return madeNotices(
        personOf(slug)?.id ?? '',
        worksIn(past.shelf).map(({ id }) => id),
        all,
        unread,
      )
    }),
    likes: past.likes ?? 0,
    claims: worksIn(past.claims).map(({ id }) => id),
    booklists: (past.booklists ?? []).map((name) => idOf('booklist', name)),
    follows: peopleIn(past.follows),
    blocks: peopleIn(past.blocks),
  }
}

export type Past = ReturnType<typeof readPast>

const pasts = new Map<string, () => Past>()

/** What an account had done before the server started; nothing for those that were opened since. */
export function pastOf({ userId }: Account): Past {
  const past = pasts.get(userId) ?? once(() => readPast(personOf(userId)?.slug ?? ''))
  pasts.set(userId, past)
  return past()
}

import type { Context } from 'hono'
import { accessTo, accessToWork, openedBy, trialOf } from '../access'
import { contentLocale, editionOf, isSameLanguage, statusOf, titlesOf } from '../editions'
import { publisherOf } from '../library/authors'
import { chancesOf, idOf, pick } from '../library/ids'
import { mediaAddress } from '../library/media'
import { type Person, people } from '../library/people'
import { receptionOf } from '../library/reception'
import { labelled, taxonomy } from '../library/taxonomy'
import { daysAgo } from '../library/times'
import type { ChapterEntry, Work } from '../library/work'
import { progressOf } from '../readings'
import { accountOf } from '../request'
import type { State } from '../state'

export const originOf = (c: Context): string => new URL(c.req.url).origin

const tagKeys = ({ tags }: Work) => [tags.form, ...tags.content, ...(tags.domain ?? [])]

function sorting(c: Context, work: Work) {
  const { categories, form, content, domain } = taxonomy()
  const keys = tagKeys(work)
  return {
    category_keys: work.genres,
    categories: labelled(c, categories, work.genres),
    tag_keys: keys,
    tags: labelled(c, { ...form, ...content, ...domain }, keys),
  }
}

export function ratingOf(work: Work, own: readonly number[] = []) {
  const stars = receptionOf(work).stars.map((count, index) => count + own.filter((it) => it === index + 1).length)
  const total_count = stars.reduce((sum, count) => sum + count, 0)
  const points = stars.reduce((sum, count, index) => sum + count * (index + 1), 0)
  return {
    average: total_count === 0 ? 0 : Math.round((10 * points) / total_count) / 10,
    total_count,
    distribution: Object.fromEntries(stars.map((count, index) => [index + 1, count])),
  }
}

function endorsementOf({ endorsement }: Work) {
  if (!endorsement) return null
  return { quote: endorsement.quote, endorser_name: endorsement.name, endorser_title: endorsement.title }
}

export const commentsOn = ({ posts }: State, work: Work): number =>
  posts.countUnder([work.id, ...work.chapters().map(({ id }) => id)])

/** Whether whoever asks has put it on their shelf. */
const isKept = (c: Context, state: State, { id }: Work): boolean => {
  const account = accountOf(c, state)
  return !!account && state.shelves.of(account).includes(id)
}

export function statsOf(c: Context, state: State, work: Work) {
  const { readers, onShelves } = receptionOf(work)
  // The made-up number is that of all others.
  const bookshelf_count = onShelves + Number(isKept(c, state, work))
  return { read_count: readers, bookshelf_count, comment_count: commentsOn(state, work) }
}

/** What lists show of a work. */
export function workCard(c: Context, state: State, work: Work) {
  const account = accountOf(c, state)
  const opened = openedBy(state, account)
  const reading = account && state.readings.of(account).find(({ workId }) => workId === work.id)
  const ratings = account ? state.ratings.of(account) : []
  const own = ratings.filter(({ workId }) => workId === work.id).map(({ stars }) => stars)
  const edition = editionOf(work, contentLocale(c, state))
  const access_status = accessToWork(work, opened)
  return {
    work_id: work.id,
    edition_id: idOf('edition', `${work.name}-${edition.locale}`),
    author: work.author,
    ...titlesOf(work, edition),
    source_locale: work.language,
    cover_url: mediaAddress(originOf(c), 'covers', work.id),
    ...sorting(c, work),
    serialization_status: work.status,
    access_status,
    ...trialOf(work, access_status, opened),
    rating: ratingOf(work, own),
    endorsement: endorsementOf(work),
    chapters: work
      .chapters()
      .slice(0, 1)
      .map(({ id }) => ({ chapter_id: id })),
    in_bookshelf: isKept(c, state, work),
    reading_progress: reading ? progressOf(reading) : null,
  }
}

/** A work as its page shows it. */
export function workDetail(c: Context, state: State, work: Work) {
  const opened = openedBy(state, accountOf(c, state))
  const { age } = receptionOf(work)
  const edition = editionOf(work, contentLocale(c, state))
  return {
    ...workCard(c, state, work),
    original_title: work.original_title ?? null,
    alternate_titles: work.other_titles ?? [],
    subtitle: work.subtitle ?? null,
    series_label: work.series ?? null,
    stats: statsOf(c, state, work),
    review_summary: { total_count: state.posts.under('work_comment', work.id, accountOf(c, state)).length },
    attribution: attributionOf(c, state, work),
    edition_profile: work.edition ?? null,
    first_wisher: wisherOf(c, state, work),
    published_at: daysAgo(age),
    chapters: work.chapters().map((entry) => {
      const access = accessTo(work, entry, opened)
      const isTranslated = edition.locale !== work.language && edition.projection === 'ready'
      const translated = isTranslated ? entry.read(edition.locale) : null
      return {
        chapter_id: entry.id,
        chapter_no: entry.no,
        title: translated?.title ?? entry.title,
        source_version: 1,
        projection_status: statusOf(work, edition, translated !== null),
        chapter_role: 'body',
        locked: access === 'entitlement_required',
        body_ready: edition.locale === work.language || translated !== null,
        group_title: volumeOf(work, entry),
        ...contentsOf(work, entry),
      }
    }),
  }
}

/** The last volume that begins at the chapter or before it. */
function volumeOf({ volumes = {} }: Work, { no }: ChapterEntry): string | null {
  const begun = Object.entries(volumes).findLast(([first]) => Number(first) <= no)
  return begun?.[1] ?? null
}

/** How long the text takes and which headings are in it; of no use where nobody wrote the chapters. */
function contentsOf({ made, language }: Work, entry: ChapterEntry) {
  const paragraphs = made ? [] : (entry.read()?.paragraphs ?? [])
  const characters = paragraphs.reduce((sum, { body }) => sum + body.length, 0)
  return {
    reading_minutes: made ? null : Math.max(1, Math.round(characters / (/^(zh|ja|ko)/.test(language) ? 400 : 1200))),
    sub_items: paragraphs.flatMap(({ body, format }, paragraph_index) =>
      format?.block_kind === 'subhead' ? [{ title: body, paragraph_index, kind: 'heading' }] : [],
    ),
  }
}

function briefly(c: Context, state: State, person: Person) {
  const account = accountOf(c, state)
  return {
    user_id: person.id,
    display_name: person.name,
    avatar_url: mediaAddress(originOf(c), 'people', person.id),
    following: !!account && state.follows.of(account).includes(person.id),
    is_self: account?.userId === person.id,
  }
}

/** Readers of the work's language who publish nothing themselves; any, where there is none. */
function readersLike(work: Work): readonly Person[] {
  const readers = people().filter(({ writes }) => !writes)
  const near = readers.filter(({ language }) => isSameLanguage(language, work.language))
  return near.length > 0 ? near : readers
}

/** Some books came because somebody asked for them. */
function wisherOf(c: Context, state: State, work: Work) {
  const chance = chancesOf(`wish-${work.name}`)
  return chance() < 0.3 ? briefly(c, state, pick(readersLike(work), chance)) : null
}

/** Where a work comes from that was not published here by its author, who may still claim it. */
function attributionOf(c: Context, state: State, work: Work) {
  const account = accountOf(c, state)
  const { attribution, access, author, name, source } = work
  if (!attribution) return null
  const chance = chancesOf(`attribution-${name}`)
  const claimant = publisherOf(work)
  const isClaimed = attribution === 'claimed' && claimant !== null
  return {
    original_author: author,
    kind: access === 'public_domain' ? 'public_domain' : 'reprint',
    source_note: source?.note ?? null,
    source_platform: source?.platform ?? null,
    source_url: source?.url ?? null,
    source_year: source?.year ?? null,
    recommender: briefly(c, state, pick(readersLike(work), chance)),
    recommended_at: daysAgo(receptionOf(work).age),
    claim_status: isClaimed ? 'claimed' : attribution === 'pending' ? 'pending' : 'unclaimed',
    claimed_at: isClaimed ? daysAgo(receptionOf(work).age / 2) : null,
    claimed_author: isClaimed ? briefly(c, state, claimant) : null,
    author_message: isClaimed ? (source?.message ?? null) : null,
    my_claim_status: account && state.claims.of(account).includes(work.id) ? 'pending' : null,
  }
}

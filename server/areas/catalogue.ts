import type { Context } from 'hono'
import { commentsOn, ratingOf, workCard } from '../answers/works'
import type { Area } from '../area'
import { idOf } from '../library/ids'
import { receptionOf } from '../library/reception'
import { axes, labelled, taxonomy } from '../library/taxonomy'
import { daysAgo } from '../library/times'
import type { Work } from '../library/work'
import { limitOf, pageOf } from '../paging'
import { lengthOf } from '../readings'
import { recommendedWorks, shownWorks } from '../recommendations'
import { Refusal } from '../refusal'
import { accountOf } from '../request'
import type { State } from '../state'
import { isAskedInChinese, worded } from '../words'

const lengths = {
  short: { names: ['短篇', 'Short'], from: 0, to: 6000 },
  medium: { names: ['中篇', 'Medium'], from: 6000, to: 20_000 },
  long: { names: ['长篇', 'Long'], from: 20_000, to: Number.POSITIVE_INFINITY },
} as const

function isAsLongAs(work: Work, key: string): boolean {
  const length = lengths[key as keyof typeof lengths]
  if (!length) throw new Refusal(400, 'invalid_value', { field: 'length_key' })
  const characters = work.made
    ? work.made.chapters * 400
    : work.chapters().reduce((sum, entry) => sum + lengthOf(entry.read()), 0)
  return characters >= length.from && characters < length.to
}

/** The tags that a request filters by, repeated in the answer to show that they counted. */
export function tagsAsked(c: Context) {
  const { form_key = null, content_keys, domain_keys } = c.req.query()
  return { form_key, content_keys: content_keys?.split(',') ?? [], domain_keys: domain_keys?.split(',') ?? [] }
}

export function hasTags(
  { tags }: Work,
  { form_key, content_keys, domain_keys }: ReturnType<typeof tagsAsked>,
): boolean {
  const isIn = (own: readonly string[], wanted: readonly string[]) => wanted.every((key) => own.includes(key))
  return (
    (!form_key || tags.form === form_key) && isIn(tags.content, content_keys) && isIn(tags.domain ?? [], domain_keys)
  )
}

interface Board {
  readonly metric: (
    work: Work,
    state: State,
  ) => { readonly kind: string; readonly value: number; readonly count: number }
  /** By what it is sorted, where that is not the number that is shown. */
  readonly order?: (work: Work) => number
}

const count = (kind: string, value: number) => ({ kind, value, count: value })

const boards: Readonly<Record<string, Board>> = {
  popular: { metric: (work) => count('readers', receptionOf(work).readers) },
  rating: {
    metric: (work) => ({ kind: 'rating', value: ratingOf(work).average, count: ratingOf(work).total_count }),
    // Works with fewer than 20 ratings come after all others: one reader's five stars would otherwise lead the list.
    order: (work) => ratingOf(work).average - (ratingOf(work).total_count < 20 ? 5 : 0),
  },
  new: { metric: () => count('published', 0), order: (work) => -receptionOf(work).age },
  discussed: { metric: (work, state) => count('comments', commentsOn(state, work)) },
}

/** The catalogue as a whole: how it is sorted, and what stands at its top. */
export const catalogueArea: Area = (app, state) => {
  const locale = (c: Context) => (isAskedInChinese(c) ? 'zh-Hans' : 'en')

  app.get('/api/v1/reader/catalog/categories', (c) => {
    const { categories } = taxonomy()
    const items = labelled(c, categories, Object.keys(categories)).map(({ key, label }) => ({
      key,
      display_name: label,
      work_count: shownWorks().filter(({ genres }) => genres.includes(key)).length,
      image_url: null,
    }))
    const length_filters = Object.entries(lengths).map(([key, { names }]) => ({
      key,
      display_name: worded(c, names),
    }))
    return c.json({ locale: locale(c), items, ...(state.hasLengthFilters ? { length_filters } : {}) })
  })

  app.get('/api/v1/reader/catalog/book-tags', (c) => {
    const names = taxonomy()
    const counted = axes.map((axis) => ({
      axis,
      items: Object.keys(names[axis]).map((key) => ({
        key,
        work_count: shownWorks().filter(({ tags }) => [tags[axis] ?? []].flat().includes(key)).length,
      })),
    }))
    return c.json({ axes: counted })
  })

  app.get('/api/v1/reader/catalog/book-tags/count', (c) =>
    c.json({ work_count: shownWorks().filter((work) => hasTags(work, tagsAsked(c))).length }),
  )

  app.get('/api/v1/reader/catalog/classification-dictionary', (c) => {
    const { content } = taxonomy()
    const values = labelled(c, content, Object.keys(content))
    const axis_label = worded(c, ['内容', 'Story'])
    return c.json({
      enabled: true,
      values: values.map(({ key: value, label }) => ({
        key: `content.${value}`,
        axis: 'content',
        axis_label,
        value,
        label,
      })),
    })
  })

  app.get('/api/v1/reader/rankings', (c) => {
    const { board = 'popular', period = null, category_key = null, length_key = null } = c.req.query()
    const wanted = boards[board]
    if (!wanted) throw new Refusal(400, 'invalid_value', { field: 'board' })
    const asked = tagsAsked(c)
    const ranked = shownWorks()
      .filter((work) => !category_key || work.genres.includes(category_key))
      .filter((work) => (!length_key || isAsLongAs(work, length_key)) && hasTags(work, asked))
      .map((work) => ({ work, metric: wanted.metric(work, state) }))
      .sort((a, b) => (wanted.order ? wanted.order(b.work) - wanted.order(a.work) : b.metric.value - a.metric.value))
      .map((it, index) => ({ ...it, rank: index + 1 }))
    const { items, next_cursor } = pageOf(c, ranked, ({ work }) => work.id)
    return c.json({
      locale: locale(c),
      board,
      period,
      category_key,
      length_key,
      ...asked,
      computed_at: daysAgo(0.05),
      items: items.map(({ work, metric, rank }) => ({
        rank,
        metric,
        published_at: daysAgo(receptionOf(work).age),
        work: workCard(c, state, work),
      })),
      next_cursor,
    })
  })

  app.get('/api/v1/reader/recommendations', (c) => {
    const section = c.req.query('section') ?? 'operator_picks'
    const account = accountOf(c, state)
    const isPersonal = section === 'personalized' && account !== null
    const reason_text = isPersonal ? worded(c, ['和你读过的书相近', 'Close to what you’ve read']) : null
    const items = recommendedWorks(c, state, section)
      .slice(0, limitOf(c))
      .map((work, index) => ({
        ...workCard(c, state, work),
        edition_id: idOf('edition', `${work.name}-${work.language}`),
        reason_key: isPersonal ? 'similar_taste' : 'editor_pick',
        reason_text,
        source_section: section,
        score: 1 - index / 100,
      }))
    return c.json({ rec_request_id: crypto.randomUUID(), locale: locale(c), section, items })
  })
}

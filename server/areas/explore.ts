import type { Context } from 'hono'
import { booklistCard, coversOf, levelIn, ownerLabel, requiredBooklist, visibleBooklists } from '../answers/booklists'
import { userOf } from '../answers/users'
import { ratingOf, workCard } from '../answers/works'
import type { Area } from '../area'
import { contentLocale, editionOf, isSameLanguage, titleFor, titlesOf } from '../editions'
import type { Booklist } from '../library/booklists'
import { dataOf, once } from '../library/files'
import { chancesOf, idOf } from '../library/ids'
import { people } from '../library/people'
import { isKnown, receptionOf } from '../library/reception'
import type { Work } from '../library/work'
import { limitOf, pageOf } from '../paging'
import type { Post } from '../posts'
import { shownWorks } from '../recommendations'
import { accountOf, requiredAccount } from '../request'
import { isAskedInChinese, shortCount, type Words, worded } from '../words'
import { hasTags, tagsAsked } from './catalogue'
import { discussionPost } from './discussions'

interface Strip {
  readonly visible: boolean
  readonly items: readonly {
    readonly title: Words
    readonly subtitle: Words
    readonly work?: string
    readonly list?: string
    readonly colors: readonly string[]
    /** One of the app's pictures for banners. */
    readonly picture?: string
    readonly ribbon?: Words
  }[]
}

const strips = once(() => dataOf<Readonly<Record<string, Strip>>>('banners.yaml') ?? {})

const searchOrders: Readonly<Record<string, (work: Work) => number>> = {
  latest: (work) => -receptionOf(work).age,
  popular: (work) => receptionOf(work).readers,
  rating: (work) => ratingOf(work).average,
}

/** The explore tab: banners, search and what is talked about. */
export const exploreArea: Area = (app, state) => {
  const locale = (c: Context) => (isAskedInChinese(c) ? 'zh-Hans' : 'en')

  app.get('/api/v1/reader/explore/banners', (c) => {
    const placement = c.req.query('placement') ?? ''
    const { visible, items } = strips()[placement] ?? { visible: false, items: [] }
    const answer = items.map((banner) => {
      const [title, subtitle] = [worded(c, banner.title), worded(c, banner.subtitle)]
      const white = '#FFFFFF'
      const target = banner.work
        ? { type: 'work', id: idOf('work', banner.work) }
        : banner.list
          ? { type: 'collection', id: idOf('booklist', banner.list) }
          : null
      return {
        banner_id: idOf('banner', banner.title[0]),
        title,
        subtitle,
        target,
        layout: {
          version: 1,
          background: banner.picture
            ? {
                type: 'image',
                colors: banner.colors,
                image_url: `asset:assets/images/banners/${banner.picture}.webp`,
                scrim: 0.15,
              }
            : { type: 'gradient', colors: banner.colors, direction: 'to_bottom_right' },
          text_block: { anchor: 'center_left', width_ratio: 0.7, align: 'start' },
          texts: [
            { role: 'title', text: title, color: white, size: 'l', max_lines: 2 },
            { role: 'subtitle', text: subtitle, color: '#FFFFFFD9', size: 's', max_lines: 2 },
          ],
          ribbon: banner.ribbon ? { text: worded(c, banner.ribbon), color: 'gold', width: 's' } : null,
        },
      }
    })
    return c.json({ locale: locale(c), placement, visible, items: answer })
  })

  app.get('/api/v1/reader/search', (c) => {
    const { q = '', sort = 'popular', source_locale, category_key } = c.req.query()
    const query = q.trim().toLowerCase()
    const asked = tagsAsked(c)
    const isIn = (...texts: readonly string[]) => texts.some((text) => text.toLowerCase().includes(query))
    const booklists = query ? visibleBooklists(state, null).filter(({ title, tags }) => isIn(title, ...tags)) : []
    const listed = new Set(booklists.flatMap(({ books }) => books.map(({ workId }) => workId)))
    // Readers look for a title as they have seen it.
    const shown = (work: Work) => titlesOf(work, editionOf(work, contentLocale(c, state)))
    const isNamedSo = (work: Work) => isIn(work.title, shown(work).title)
    const languages = source_locale?.split(',') ?? []
    const order = searchOrders[sort] ?? searchOrders.popular!
    const found = shownWorks()
      .filter((work) => isNamedSo(work) || isIn(work.author, work.summary, shown(work).summary) || listed.has(work.id))
      .filter((work) => !source_locale || languages.some((it) => isSameLanguage(work.language, it)))
      .filter((work) => (!category_key || work.genres.includes(category_key)) && hasTags(work, asked))
      // Works with the words in their title come before those that only mention them.
      .sort((a, b) => Number(isNamedSo(b)) - Number(isNamedSo(a)) || order(b) - order(a))
    const { items, next_cursor } = pageOf(c, found, ({ id }) => id)
    const users = query ? people().filter(({ name }) => isIn(name)) : []

    return c.json({
      q,
      effective_q: query,
      locale: locale(c),
      sort,
      total: found.length,
      ...asked,
      items: items.map((work) => workCard(c, state, work)),
      next_cursor,
      facets: { categories: [], tags: [], collections: [], source_locales: [], commercial_types: [] },
      booklists: booklists.slice(0, 3).map((list) => ({ ...booklistCard(c, state, list), ...foundList(c, list) })),
      users: users.slice(0, 5).flatMap(({ id }) => userOf(c, state, id) ?? []),
    })
  })

  const foundList = (c: Context, list: Booklist) => ({
    id: list.id,
    curator: ownerLabel(c, state, list),
    subscribers: String(list.subscribers),
  })

  app.get('/api/v1/reader/search/hot', (c) => {
    const known = shownWorks().filter(isKnown)
    const popular = known.sort((a, b) => receptionOf(b).readers - receptionOf(a).readers).slice(0, 5)
    const lists = visibleBooklists(state, null)
    const items = [
      ...popular.map((work) => ({
        query: titleFor(c, state, work),
        metric: shortCount(c, receptionOf(work).readers),
        kind: 'popular_work',
        work_id: work.id,
      })),
      ...lists.slice(0, 2).map((list) => ({ query: list.title, metric: '', kind: 'booklist', work_id: null })),
      ...(isAskedInChinese(c) ? ['下雨', '外婆', '鸭子'] : ['leeks', 'trains', 'kitchen']).map((query) => ({
        query,
        metric: '',
        kind: 'query',
        work_id: null,
      })),
    ]
    return c.json({ locale: locale(c), items: items.slice(0, limitOf(c, 10)) })
  })

  app.delete('/api/v1/reader/search/recent-queries', (c) => {
    requiredAccount(c, state)
    return c.json({ status: 'deleted', deleted_count: 0, query: null })
  })

  const talks = () => visibleBooklists(state, null).filter(({ discussion }) => discussion === 'open')
  const postsIn = (list: Booklist) => state.posts.under('collection_discussion_post', list.id, null)

  const postAnswer = (c: Context, post: Post) => {
    const list = requiredBooklist(c, state, post.place)
    return {
      post: discussionPost(c, state, post),
      collection_title: list.title,
      curator: ownerLabel(c, state, list),
      covers: coversOf(c, list),
    }
  }

  app.get('/api/v1/reader/explore/discussion/collections', (c) => {
    const active = talks().filter((list) => postsIn(list).length > 0)
    const { items, next_cursor } = pageOf(c, active, ({ id }) => id)
    const answer = items.map((list) => ({
      collection: booklistCard(c, state, list),
      topic_count: postsIn(list).length,
      topics: postsIn(list)
        .slice(0, 3)
        .map((post) => {
          const replies = state.posts.repliesTo(post, accountOf(c, state))
          const speakers = [...new Set([post, ...replies].map(({ userId }) => userId))].slice(0, 4)
          return {
            post_id: post.id,
            body: post.body,
            source_body: post.body,
            source_locale: post.locale,
            reply_count: replies.length,
            participants: speakers.flatMap((userId) => userOf(c, state, userId) ?? []),
            last_replied_at: replies.at(-1)?.createdAt ?? post.createdAt,
          }
        }),
    }))
    return c.json({ locale: locale(c), items: answer, next_cursor })
  })

  app.get('/api/v1/reader/explore/discussion/posts', (c) => {
    const posts = talks().flatMap(postsIn)
    const newest = posts.sort((a, b) => b.createdAt.localeCompare(a.createdAt))
    const { items, next_cursor } = pageOf(c, newest, ({ id }) => id)
    return c.json({ locale: locale(c), items: items.map((post) => postAnswer(c, post)), next_cursor })
  })

  app.get('/api/v1/reader/explore/trending/posts', (c) => {
    const board = c.req.query('board') ?? 'overall'
    const age = (post: Post) => 1 + (Date.now() - Date.parse(post.createdAt)) / (24 * 3600_000)
    const warmth = (post: Post) => state.posts.likesOf(post) + 3 * state.posts.repliesTo(post, null).length
    const heat = (post: Post) => Math.round(board === 'rising' ? (100 * warmth(post)) / age(post) : warmth(post))
    const hottest = talks()
      .flatMap(postsIn)
      .sort((a, b) => heat(b) - heat(a))
    const items = hottest.slice(0, limitOf(c, 10)).map((post, index) => ({
      rank: index + 1,
      metric: { kind: 'heat', value: heat(post) },
      ...postAnswer(c, post),
    }))
    return c.json({ locale: locale(c), board, computed_at: new Date().toISOString(), items })
  })

  app.get('/api/v1/reader/explore/discussion/frequent-collections', (c) => {
    const account = requiredAccount(c, state)
    const joined = state.memberships.of(account)
    const items = talks()
      .filter(({ id }) => joined.includes(id))
      .slice(0, limitOf(c, 4))
      .map((list) => {
        const read_seconds = Math.round(9000 * chancesOf(`frequent-${list.id}`)())
        const level = levelIn(list.id, account.userId)
        return { collection_id: list.id, title: list.title, level, read_seconds, covers: coversOf(c, list) }
      })
    return c.json({ locale: locale(c), items })
  })
}

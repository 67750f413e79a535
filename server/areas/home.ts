import type { Context } from 'hono'
import { booklistCard, visibleBooklists } from '../answers/booklists'
import { essayCard, essayDetail, visibleEssays } from '../answers/essays'
import { statsOf, workCard } from '../answers/works'
import type { Area } from '../area'
import { contentLocale, isSameLanguage } from '../editions'
import type { Essay } from '../library/essays'
import { chancesOf } from '../library/ids'
import { personOf } from '../library/people'
import type { Work } from '../library/work'
import { writtenText } from '../moderation'
import { limitOf, pageOf } from '../paging'
import { recommendedWorks } from '../recommendations'
import { accountOf, bodyOf, requiredAccount } from '../request'
import { feedOf } from './feed'

/** What a reader finds on opening the app. */
export const homeArea: Area = (app, state) => {
  /** Books that readers have asked for, by account and idempotency key. */
  const wishes = new Map<string, { readonly wish_id: string; readonly title: string }>()

  function feedWork(c: Context, work: Work) {
    const account = accountOf(c, state)
    const viewed = !!account && state.viewedWorks.of(account).some(({ id }) => id === work.id)
    return { ...workCard(c, state, work), stats: statsOf(c, state, work), viewed }
  }

  /** Booklists and essays stand among the works, at these places. */
  const placed = <T>(items: readonly T[], first: number, gap: number) =>
    items.map((item, index) => ({ ...item, position: first + index * gap }))

  const booklists = (c: Context, count: number) =>
    visibleBooklists(state, null)
      .filter(({ books }) => books.length > 3)
      .sort((a, b) => chancesOf(`home-${b.id}`)() - chancesOf(`home-${a.id}`)())
      .slice(0, count)
      .map((list) => booklistCard(c, state, list))

  /** Nobody translates them: those in the reader's language come first, and so do their topics where the reader writes. */
  const essays = (c: Context) => {
    const wanted = contentLocale(c, state) ?? 'zh-Hans'
    const fits = ({ id, userId }: Essay) =>
      Number(isSameLanguage(personOf(userId)?.language ?? '', wanted)) + chancesOf(`home-${id}`)()
    return [...visibleEssays(c, state)].sort((a, b) => fits(b) - fits(a))
  }

  app.get('/api/v1/reader/home', (c) => {
    const { items, next_cursor } = pageOf(c, recommendedWorks(c, state, 'home'), ({ id }) => id)
    const isFirst = !c.req.query('cursor')
    const hasEssays = isFirst && c.req.query('include_essays') === 'true'
    return c.json({
      rec_request_id: crypto.randomUUID(),
      next_cursor,
      locale: contentLocale(c, state) ?? 'zh-Hans',
      works: items.map((work) => feedWork(c, work)),
      collections: isFirst ? placed(booklists(c, 3), 3, 7) : [],
      essays: hasEssays
        ? placed(
            essays(c)
              .slice(0, 4)
              .map((essay) => essayDetail(c, state, essay)),
            6,
            5,
          )
        : [],
    })
  })

  app.get('/api/v1/reader/glance', (c) => {
    const wanted = recommendedWorks(c, state, 'glance').slice(0, limitOf(c))
    return c.json({
      rec_request_id: crypto.randomUUID(),
      locale: contentLocale(c, state) ?? 'zh-Hans',
      works: wanted.map((work) => feedWork(c, work)),
      collections: placed(booklists(c, 4), 2, 6),
      essays: placed(
        essays(c)
          .slice(0, 6)
          .map((essay) => essayCard(c, state, essay)),
        4,
        4,
      ),
    })
  })

  app.get('/api/v1/reader/feed', (c) => {
    const activities = feedOf(c, state, requiredAccount(c, state))
    return c.json(pageOf(c, activities, ({ activity_id }) => activity_id))
  })

  app.post('/api/v1/reader/book-wishes', async (c) => {
    const account = requiredAccount(c, state)
    const title = writtenText(await bodyOf(c), 'title', 200)
    const key = `${account.userId} ${c.req.header('idempotency-key') ?? crypto.randomUUID()}`
    const wish = wishes.get(key) ?? { wish_id: crypto.randomUUID(), title }
    wishes.set(key, wish)
    return c.json(wish, 201)
  })
}

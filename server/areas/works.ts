import { accessTo, accessToWork, anchorsAfter, openedBy, openingOf, trialOf } from '../access'
import { shownChapter } from '../answers/chapter'
import { workCard, workDetail } from '../answers/works'
import type { Area } from '../area'
import { contentLocale, editionOf, isSameLanguage } from '../editions'
import { workOf, works } from '../library/library'
import { receptionOf } from '../library/reception'
import type { Work } from '../library/work'
import { Refusal } from '../refusal'
import { accountOf } from '../request'

export function requiredWork(id: string): Work {
  const work = workOf(id)
  if (!work) throw new Refusal(404, 'not_found')
  if (work.access === 'withdrawn') throw new Refusal(451, 'rights_not_available')
  return work
}

export const worksArea: Area = (app, state) => {
  app.get('/api/v1/reader/works/:workId', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const account = accountOf(c, state)
    if (account) {
      const others = state.viewedWorks.of(account).filter(({ id }) => id !== work.id)
      state.viewedWorks.set(account, [{ id: work.id, at: new Date().toISOString() }, ...others])
    }
    return c.json(workDetail(c, state, work))
  })

  app.get('/api/v1/reader/works/:workId/trial', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const opened = openedBy(state, accountOf(c, state))
    const access_status = accessToWork(work, opened)
    const edition = editionOf(work, contentLocale(c, state))
    const shown = openingOf(work).filter((entry) => accessTo(work, entry, opened) !== 'entitlement_required')
    return c.json({
      work_id: work.id,
      locale: edition.locale,
      mode: edition.locale === work.language ? 'source' : 'translation',
      projection_status: edition.projection,
      access_status,
      ...trialOf(work, access_status, opened),
      ...anchorsAfter(work, shown.at(-1)),
      capabilities: { ai_explain: true },
      chapters: shown.map((entry) => shownChapter(c, state, { work, entry }, contentLocale(c, state))),
    })
  })

  app.get('/api/v1/reader/works/:workId/similar-books', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const nearness = (other: Work) =>
      shared(work.genres, other.genres) +
      shared(work.tags.content, other.tags.content) +
      (isSameLanguage(work.language, other.language) ? 1.5 : 0)
    const others = works().filter((other) => other !== work && other.access !== 'withdrawn' && nearness(other) >= 2)
    const items = others
      .sort((a, b) => nearness(b) - nearness(a) || receptionOf(b).readers - receptionOf(a).readers)
      .slice(0, Number(c.req.query('limit') ?? 10))
    return c.json({
      strategy: 'classification_with_catalog_fallback',
      items: items.map((other) => workCard(c, state, other)),
    })
  })

  app.get('/api/v1/reader/works/:workId/translation-progress', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const total_count = work.chapters().length
    const source = { locale: work.language, source: true, policy_status: 'enabled', allow_book_body: true, total_count }
    const others = Object.entries(work.translations ?? {}).map(([locale, projection]) => ({
      locale,
      source: false,
      policy_status: projection === 'unavailable' ? 'disabled' : 'enabled',
      allow_book_body: projection !== 'unavailable',
      ready_count: projection === 'ready' ? work.chapters().filter((entry) => entry.read(locale)).length : 0,
      total_count,
    }))
    return c.json({ locales: [{ ...source, ready_count: total_count }, ...others] })
  })
}

const shared = (some: readonly string[], others: readonly string[]) => some.filter((it) => others.includes(it)).length

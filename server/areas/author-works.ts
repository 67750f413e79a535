import type { Context } from 'hono'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { doneOnce } from '../done-once'
import { receptionOf } from '../library/reception'
import { labelled, taxonomy } from '../library/taxonomy'
import type { Work } from '../library/work'
import {
  lastRevision,
  type Manuscript,
  type Revision,
  shownChapters,
  shownRevision,
  type WrittenChapter,
} from '../manuscripts'
import { reviewStateOf } from '../moderation'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'

const isSold = ({ access }: Work) => access === 'coins_chapter' || access === 'coins_work'

/** What an author may do with a work as it stands. */
function actionsOn({ standing, work }: Manuscript): readonly string[] {
  if (standing === 'published') {
    return ['edit_metadata', 'archive', ...(work.status === 'serializing' ? ['append_chapter'] : [])]
  }
  if (standing === 'archived') return ['resubmit_for_publication']
  if (standing === 'in_review') return []
  const own = ['edit_metadata', 'append_chapter', 'delete_draft', 'reorder_draft_chapters']
  return standing === 'rejected' ? [...own, 'resubmit_for_publication'] : own
}

function workAnswer(c: Context, manuscript: Manuscript) {
  const { work, standing, version, updatedAt, sourceLocale, chapters } = manuscript
  const publication = { in_review: 'review_hold', rejected: 'draft' }[standing as string] ?? standing
  return {
    work_id: work.id,
    title: work.title,
    creator_summary: work.summary,
    source_locale: sourceLocale,
    commercial_type: isSold(work) ? 'paid' : 'free',
    price_micros: isSold(work) ? 0 : null,
    status: publication === 'review_hold' ? 'draft' : publication,
    publication_status: publication,
    review_status: { in_review: 'pending', rejected: 'rejected' }[standing as string] ?? null,
    decision_reason: standing === 'rejected' ? (work.decision ?? '') : '',
    row_version: version,
    allowed_actions: actionsOn(manuscript),
    chapter_count: chapters.length,
    unique_reader_count: standing === 'published' ? receptionOf(work).readers : 0,
    updated_at: updatedAt,
    tags: labelled(c, taxonomy().content, work.tags.content).map(({ label }) => label),
    category_keys: work.genres,
    serialization_status: work.status,
  }
}

/** What an author may do with a chapter as it stands. */
export function actionsOnChapter({ standing }: Manuscript, chapter: WrittenChapter): readonly string[] {
  if (standing === 'in_review' || standing === 'archived') return []
  const { status } = lastRevision(chapter)
  if (standing !== 'published') return ['reorder_chapter', 'delete_chapter', 'update_revision']
  if (status === 'draft') return ['update_revision', 'submit_revision', 'withdraw_revision']
  return status === 'pending' ? ['withdraw_revision'] : ['create_revision']
}

/** Whoever writes without spaces counts characters. A picture counts as nothing. */
function wordsIn(body: string, locale: string): number {
  const text = body.replace(/!\[.*?\]\(varnel-epub:\w+\)/g, '')
  return /^(zh|ja|th|lo|km|my)/i.test(locale) ? [...text.replace(/\s/g, '')].length : (text.match(/\S+/g)?.length ?? 0)
}

/** The chapters of a work as its author sees them. */
function chaptersAnswer(manuscript: Manuscript) {
  const out = new Set(shownChapters(manuscript))
  const isOut = manuscript.standing === 'published' || manuscript.standing === 'archived'
  return manuscript.chapters.map((chapter, index) => {
    const isApproved = chapter.origin !== undefined || shownRevision(chapter) !== null
    const { status, id, title, body } = lastRevision(chapter)
    return {
      chapter_id: chapter.id,
      chapter_no: index + 1,
      title,
      status: isOut && isApproved ? 'published' : 'draft',
      revision_id: id,
      review_status: status === 'pending' || status === 'rejected' ? status : null,
      publish_wait: isOut && isApproved && !out.has(chapter) ? 'previous_chapter' : null,
      allowed_actions: actionsOnChapter(manuscript, chapter),
      word_count: wordsIn(body, manuscript.work.language),
    }
  })
}

/** A new wording, as the review leaves it. */
export function reviewed(revision: Revision): Revision {
  return { ...revision, status: reviewStateOf(`${revision.title} ${revision.body}`) }
}

export const longestBody = (locale: string): number => (/^zh/i.test(locale) ? 10_000 : 60_000)

/** However long a chapter may be, no more of it may be Chinese. */
export const isTooLong = (body: string, locale: string): boolean =>
  [...body].length > longestBody(locale) || (body.match(/\p{Script=Han}/gu)?.length ?? 0) > 10_000

export interface NewChapter {
  readonly title: string
  readonly body: string
  readonly headerAssetId?: string | null
}

/** Puts chapters behind the last one. What is out already gets them as the review allows. */
export function appendChapters(state: State, manuscript: Manuscript, added: readonly NewChapter[]): readonly string[] {
  if (!actionsOn(manuscript).includes('append_chapter')) {
    const isInReview = manuscript.standing === 'in_review'
    throw new Refusal(409, isInReview ? 'author_work_review_active' : 'author_work_update_not_allowed')
  }
  const chapters = added.map(({ title, body, headerAssetId = null }): WrittenChapter => {
    if (body.trim() === '') throw new Refusal(400, 'field_required', { field: 'body' })
    if (isTooLong(body, manuscript.sourceLocale)) {
      throw new Refusal(400, 'value_too_long', { field: 'body' })
    }
    const first: Revision = { id: crypto.randomUUID(), no: 1, status: 'draft', title, body, headerAssetId }
    const revision = manuscript.standing === 'published' ? reviewed(first) : first
    return { id: crypto.randomUUID(), revisions: () => [revision] }
  })
  state.manuscripts.put({ ...manuscript, chapters: [...manuscript.chapters, ...chapters] })
  return chapters.map(({ id }) => id)
}

export const tagOf: Readonly<Record<string, string>> = {
  CN: 'zh-Hans',
  TW: 'zh-Hant',
  JP: 'ja',
  KR: 'ko',
  VN: 'vi',
  PH: 'fil',
  MM: 'my',
  KH: 'km',
}

/** Prices lie between these. */
const prices = { chapter_price_coins: [5, 99], work_unlock_price_coins: [49, 999] } as const

function priceIn(body: Body, field: keyof typeof prices): number | null {
  const value = body[field] ?? null
  if (value === null) return null
  const [lowest, highest] = prices[field]
  const isSound = typeof value === 'number' && Number.isInteger(value) && value >= lowest && value <= highest
  if (!isSound) throw new Refusal(400, 'invalid_value', { field })
  return value
}

const isStatus = (value: string): value is Work['status'] => ['completed', 'serializing', 'hiatus'].includes(value)

/** The work with what its author changes; prices and serials depend on each other. */
function changedWork({ work }: Manuscript, body: Body): Work {
  const given = (field: string, longest: number) => {
    const value = field in body ? textIn(body, field).trim() : null
    if (value !== null && [...value].length > longest) throw new Refusal(400, 'value_too_long', { field })
    return value
  }
  const title = given('title', 500) ?? work.title
  if (title === '') throw new Refusal(400, 'field_required', { field: 'title' })
  const status = textIn(body, 'serialization_status') || work.status
  if (!isStatus(status)) throw new Refusal(400, 'invalid_value', { field: 'serialization_status' })
  const price = priceIn(body, 'chapter_price_coins')
  const lacksPrice = work.access === 'coins_work' && status !== 'completed' && price === null
  if (lacksPrice) throw new Refusal(409, 'trial_configuration_invalid', { field: 'chapter_price_coins' })
  const locale = textIn(body, 'source_locale')
  return {
    ...work,
    title,
    status,
    summary: given('creator_summary', 4000) ?? work.summary,
    language: locale ? (tagOf[locale] ?? locale.toLowerCase()) : work.language,
    ...(price === null ? {} : { access: 'coins_chapter', price }),
  }
}

export const authorWorksArea: Area = (app, state) => {
  const { manuscripts } = state
  const path = '/api/v1/author/works'

  const current = (account: Account, workId: string, body: Body): Manuscript => {
    const manuscript = manuscripts.required(account, workId)
    if (body.expected_version !== manuscript.version) throw new Refusal(409, 'work_version_conflict')
    return manuscript
  }

  const allowed = (manuscript: Manuscript, action: string): Manuscript => {
    if (actionsOn(manuscript).includes(action)) return manuscript
    throw new Refusal(409, 'author_work_update_not_allowed')
  }

  app.get(path, (c) => c.json(manuscripts.of(requiredAccount(c, state)).map((it) => workAnswer(c, it))))

  app.get(`${path}/:workId`, (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    return c.json({ work: workAnswer(c, manuscript), chapters: chaptersAnswer(manuscript) })
  })

  app.patch(`${path}/:workId`, async (c) => {
    const body = await bodyOf(c)
    const manuscript = allowed(current(requiredAccount(c, state), c.req.param('workId'), body), 'edit_metadata')
    const sourceLocale = textIn(body, 'source_locale') || manuscript.sourceLocale
    return c.json(workAnswer(c, manuscripts.put({ ...manuscript, work: changedWork(manuscript, body), sourceLocale })))
  })

  app.delete(`${path}/:workId`, (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    manuscripts.remove(allowed(manuscript, 'delete_draft'))
    return c.body(null, 204)
  })

  app.post(`${path}/:workId/archive`, (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    return c.json(workAnswer(c, manuscripts.put({ ...allowed(manuscript, 'archive'), standing: 'archived' })))
  })

  app.post(`${path}/:workId/submit`, (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    const { work } = allowed(manuscript, 'resubmit_for_publication')
    const outcome = reviewStateOf(`${work.title} ${work.summary}`)
    const standing = outcome === 'pending' ? 'in_review' : outcome
    const isOut = standing === 'published'
    const chapters = manuscript.chapters.map((chapter) => {
      const last = lastRevision(chapter)
      return isOut && last.status === 'draft'
        ? { ...chapter, revisions: () => [...chapter.revisions().slice(0, -1), reviewed(last)] }
        : chapter
    })
    return c.json(workAnswer(c, manuscripts.put({ ...manuscript, standing, chapters })))
  })

  app.put(`${path}/:workId/coin-pricing`, async (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    const body = await bodyOf(c)
    if (manuscript.standing !== 'published' || !isSold(manuscript.work)) {
      throw new Refusal(409, 'author_work_update_not_allowed')
    }
    const [chapter, whole] = [priceIn(body, 'chapter_price_coins'), priceIn(body, 'work_unlock_price_coins')]
    if ((chapter === null) === (whole === null)) throw new Refusal(400, 'bad_request')
    if (whole !== null && manuscript.work.status !== 'completed') {
      throw new Refusal(409, 'trial_configuration_invalid', { field: 'work_unlock_price_coins' })
    }
    const access = whole === null ? 'coins_chapter' : 'coins_work'
    manuscripts.put({ ...manuscript, work: { ...manuscript.work, access, price: (chapter ?? whole)! } })
    return c.json({ chapter_price_coins: chapter, work_unlock_price_coins: whole })
  })

  app.post(`${path}/:workId/chapters`, async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const workId = c.req.param('workId')
    const added = doneOnce(c, state, account, body, () => {
      const headerAssetId = textIn(body, 'header_asset_id') || null
      if (headerAssetId) manuscripts.requiredAsset(account, headerAssetId)
      const chapter = { title: textIn(body, 'title'), body: requiredText(body, 'body'), headerAssetId }
      const [id] = appendChapters(state, manuscripts.required(account, workId), [chapter])
      return chaptersAnswer(manuscripts.required(account, workId)).find(({ chapter_id }) => chapter_id === id)!
    })
    return c.json(added, 201)
  })

  app.put(`${path}/:workId/chapters/order`, async (c) => {
    const body = await bodyOf(c)
    const manuscript = current(requiredAccount(c, state), c.req.param('workId'), body)
    const ids = Array.isArray(body.chapter_ids) ? body.chapter_ids : []
    const chapters = ids.flatMap((id) => manuscript.chapters.find((chapter) => chapter.id === id) ?? [])
    if (new Set(chapters).size !== manuscript.chapters.length) throw new Refusal(400, 'invalid_value')
    manuscripts.put({ ...allowed(manuscript, 'reorder_draft_chapters'), chapters })
    return c.body(null, 204)
  })

  app.delete(`${path}/:workId/chapters/:chapterId`, (c) => {
    const manuscript = manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    const id = c.req.param('chapterId')
    const chapter = manuscript.chapters.find((it) => it.id === id)
    if (!chapter) throw new Refusal(404, 'not_found')
    if (!actionsOnChapter(manuscript, chapter).includes('delete_chapter')) {
      throw new Refusal(409, 'author_work_update_not_allowed')
    }
    manuscripts.put({ ...manuscript, chapters: manuscript.chapters.filter((it) => it !== chapter) })
    return c.body(null, 204)
  })
}

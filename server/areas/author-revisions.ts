import type { Context } from 'hono'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { lastRevision, type Manuscript, type Revision, type WrittenChapter } from '../manuscripts'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { actionsOnChapter, isTooLong, longestBody, reviewed } from './author-works'

const path = '/api/v1/author/works/:workId/chapters/:chapterId/revisions'

interface Place {
  readonly account: Account
  readonly manuscript: Manuscript
  readonly chapter: WrittenChapter
}

/** Wordings of a chapter: what is out already is changed by a new one, which is reviewed first. */
export const authorRevisionsArea: Area = (app, state) => {
  function placeOf(c: Context): Place {
    const account = requiredAccount(c, state)
    const manuscript = state.manuscripts.required(account, c.req.param('workId')!)
    const chapter = manuscript.chapters.find(({ id }) => id === c.req.param('chapterId'))
    if (!chapter) throw new Refusal(404, 'not_found')
    return { account, manuscript, chapter }
  }

  function allow({ manuscript, chapter }: Place, action: string): void {
    if (!actionsOnChapter(manuscript, chapter).includes(action))
      throw new Refusal(409, 'author_work_update_not_allowed')
  }

  function requiredRevision(c: Context, { revisions }: WrittenChapter): Revision {
    const revision = revisions().find(({ id }) => id === c.req.param('revisionId'))
    if (!revision) throw new Refusal(404, 'not_found')
    return revision
  }

  const answer = ({ manuscript }: Place, { id, no, status, title, body, headerAssetId }: Revision) => ({
    revision_id: id,
    revision_no: no,
    status,
    title,
    body,
    max_body_length: longestBody(manuscript.sourceLocale),
    max_han_length: 10_000,
    header_asset_id: headerAssetId,
    publish_wait: null,
  })

  /** Puts the new wording in the place of its former self, or behind the others. */
  function put(c: Context, place: Place, revision: Revision) {
    const { manuscript, chapter } = place
    const isOut = revision.status === 'published'
    const others = chapter.revisions().filter(({ id }) => id !== revision.id)
    const former = isOut
      ? others.map((it) => (it.status === 'published' ? { ...it, status: 'superseded' as const } : it))
      : others
    const changed: WrittenChapter = {
      ...chapter,
      revisions: () => [...former, revision],
      origin: isOut || manuscript.standing !== 'published' ? undefined : chapter.origin,
    }
    const chapters = manuscript.chapters.map((it) => (it === chapter ? changed : it))
    state.manuscripts.put({ ...manuscript, chapters })
    return c.json(answer(place, revision))
  }

  /** The newest wording, as far as it may still be changed; it must be the one that the author has seen. */
  function currentDraft(c: Context, { chapter }: Place, body?: Body): Revision {
    const revision = requiredRevision(c, chapter)
    if (revision !== lastRevision(chapter) || (body && body.expected_revision_no !== revision.no)) {
      throw new Refusal(409, 'chapter_revision_conflict')
    }
    if (revision.status !== 'draft') throw new Refusal(409, 'review_already_active')
    return revision
  }

  app.get(path, (c) => {
    const place = placeOf(c)
    const revisions = place.chapter.revisions().toReversed()
    return c.json(revisions.map((revision) => answer(place, revision)))
  })

  app.get(`${path}/:revisionId`, (c) => {
    const place = placeOf(c)
    return c.json(answer(place, requiredRevision(c, place.chapter)))
  })

  app.post(path, async (c) => {
    const place = placeOf(c)
    const body = await bodyOf(c)
    const last = lastRevision(place.chapter)
    if (last.status === 'draft' || last.status === 'pending') throw new Refusal(409, 'review_already_active')
    if (body.expected_revision_no !== last.no) throw new Refusal(409, 'chapter_revision_conflict')
    allow(place, 'create_revision')
    const words = { title: textIn(body, 'title'), body: requiredText(body, 'body') }
    return put(c, place, { ...last, ...words, id: crypto.randomUUID(), no: last.no + 1, status: 'draft' })
  })

  app.put(`${path}/:revisionId`, async (c) => {
    const place = placeOf(c)
    const body = await bodyOf(c)
    const revision = currentDraft(c, place, body)
    allow(place, 'update_revision')
    const words = { title: textIn(body, 'title'), body: requiredText(body, 'body') }
    if (isTooLong(words.body, place.manuscript.sourceLocale)) {
      throw new Refusal(400, 'value_too_long', { field: 'body' })
    }
    const sent = textIn(body, 'header_asset_id')
    if (sent) state.manuscripts.requiredAsset(place.account, sent)
    const headerAssetId = sent || (body.remove_header_image === true ? null : revision.headerAssetId)
    return put(c, place, { ...revision, ...words, headerAssetId, no: revision.no + 1 })
  })

  app.post(`${path}/:revisionId/submit`, (c) => {
    const place = placeOf(c)
    const revision = currentDraft(c, place)
    allow(place, 'submit_revision')
    return put(c, place, reviewed(revision))
  })

  app.post(`${path}/:revisionId/withdraw`, (c) => {
    const place = placeOf(c)
    const revision = requiredRevision(c, place.chapter)
    const isOpen = revision === lastRevision(place.chapter) && ['draft', 'pending'].includes(revision.status)
    if (!isOpen) throw new Refusal(409, 'chapter_revision_conflict')
    allow(place, 'withdraw_revision')
    return put(c, place, { ...revision, status: 'withdrawn' })
  })
}

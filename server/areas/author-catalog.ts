import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { Area } from '../area'
import { doneOnce } from '../done-once'
import { receptionOf } from '../library/reception'
import { axes, labelled, taxonomy } from '../library/taxonomy'
import { lastRevision, type Manuscript } from '../manuscripts'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText } from '../request'

/** What the catalogue has found out about a work by reading it. */
interface Classification {
  readonly status: 'queued' | 'running' | 'succeeded'
  /** Of the text that was read. */
  readonly fingerprint: string
}

const fingerprintOf = ({ chapters }: Manuscript): string =>
  bytesToHex(
    sha256(
      utf8ToBytes(
        chapters
          .slice(0, 20)
          .map((it) => lastRevision(it).body)
          .join('\n'),
      ),
    ),
  ).slice(0, 32)

const next = { queued: 'running', running: 'succeeded', succeeded: 'succeeded' } as const

/** By what works are sorted, what the catalogue says of them, and how readers meet them. */
export const authorCatalogArea: Area = (app, state) => {
  const works = '/api/v1/author/works/:workId'
  /** By the ids of the works. */
  const classifications = new Map<string, Classification>()

  app.get('/api/v1/author/catalog/taxonomy', (c) => {
    requiredAccount(c, state)
    const { categories, ...names } = taxonomy()
    const items = (named: Parameters<typeof labelled>[1]) =>
      labelled(c, named, Object.keys(named)).map(({ key, label }) => ({ key, display_name: label }))
    return c.json({
      categories: items(categories),
      tags: items(names.content),
      book_tags: axes.map((axis) => ({ axis, items: items(names[axis]) })),
      book_coin_publishing_enabled: true,
      attributed_publishing_enabled: true,
      whole_book_import_enabled: true,
    })
  })

  const jobAnswer = (manuscript: Manuscript) => {
    const job = classifications.get(manuscript.work.id)
    const fingerprint = fingerprintOf(manuscript)
    const isDone = job?.status === 'succeeded'
    const samples = Math.min(manuscript.chapters.length, 20)
    return {
      work_id: manuscript.work.id,
      status: job?.status ?? 'not_assessed',
      source_fingerprint: fingerprint,
      source_current: !job || job.fingerprint === fingerprint,
      sample_count: isDone ? samples : 0,
      sampled_utf16: isDone ? samples * 800 : 0,
      candidate_count: isDone ? manuscript.work.tags.content.length + 2 : 0,
      adopted_keys: isDone ? manuscript.work.tags.content.map((key) => `content.${key}`) : [],
    }
  }

  /** Each look finds the catalogue a step further. */
  app.get(`${works}/classification-jobs/latest`, (c) => {
    const manuscript = state.manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    const job = classifications.get(manuscript.work.id)
    if (job) classifications.set(manuscript.work.id, { ...job, status: next[job.status] })
    return c.json(jobAnswer(manuscript))
  })

  app.post(`${works}/classification-jobs`, async (c) => {
    const account = requiredAccount(c, state)
    const manuscript = state.manuscripts.required(account, c.req.param('workId'))
    const body = await bodyOf(c)
    const started = doneOnce(c, state, account, body, () => {
      const fingerprint = fingerprintOf(manuscript)
      if (requiredText(body, 'expected_source_fingerprint') !== fingerprint) throw new Refusal(409, 'conflict')
      classifications.set(manuscript.work.id, { status: 'queued', fingerprint })
      return jobAnswer(manuscript)
    })
    return c.json(started, 202)
  })

  app.get(`${works}/stats`, (c) => {
    const { work, standing, chapters } = state.manuscripts.required(requiredAccount(c, state), c.req.param('workId'))
    const isOut = standing === 'published' || standing === 'archived'
    const { readers, onShelves, stars } = receptionOf(work)
    const [total, shelved] = isOut ? [readers, onShelves] : [0, 0]
    const part = (count: number, share: number) => Math.round(count * share)
    const comments = isOut ? state.posts.under('work_comment', work.id, null).length : 0
    const chapterComments = isOut ? state.posts.countUnder(chapters.slice(0, 50).map(({ id }) => id)) : 0
    const ratings = isOut ? stars.reduce((sum, count) => sum + count, 0) : 0
    const points = stars.reduce((sum, count, index) => sum + count * (index + 1), 0)
    return c.json({
      work_id: work.id,
      generated_at: new Date().toISOString(),
      readers: {
        total,
        active_7d: part(total, 0.04),
        active_30d: part(total, 0.13),
        new_7d: part(total, 0.02),
        new_30d: part(total, 0.07),
        engaged: part(total, 0.46),
        finished: part(total, 0.19),
      },
      bookshelf: { total: shelved, added_7d: part(shelved, 0.02), added_30d: part(shelved, 0.08) },
      comments: {
        work_comments: comments,
        chapter_comments: chapterComments,
        paragraph_comments: part(chapterComments, 0.6),
        new_7d: part(comments, 0.1),
        new_30d: part(comments, 0.3),
      },
      ratings: { count: ratings, average: ratings === 0 ? null : points / ratings },
      locales:
        total === 0
          ? []
          : [
              { locale: work.language, reader_count: part(total, 0.82) },
              { locale: 'en', reader_count: part(total, 0.13) },
              { locale: 'und', reader_count: part(total, 0.05) },
            ],
      chapters: chapters.map((chapter, index) => ({
        chapter_id: chapter.id,
        chapter_no: index + 1,
        ordinal: index + 1,
        title: lastRevision(chapter).title,
        reached_reader_count: part(total, 0.97 ** index),
      })),
    })
  })
}

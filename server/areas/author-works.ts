import type { Area } from '../area'
import { worksOf } from '../library/authors'
import { receptionOf } from '../library/reception'
import { daysAgo } from '../library/times'
import type { ChapterEntry, Work } from '../library/work'
import { lengthOf } from '../readings'
import { Refusal } from '../refusal'
import { requiredAccount } from '../request'

function workAnswer(work: Work) {
  const { readers, age } = receptionOf(work)
  const isSold = work.access === 'coins_chapter' || work.access === 'coins_work'
  return {
    work_id: work.id,
    title: work.title,
    creator_summary: work.summary,
    source_locale: work.language,
    commercial_type: isSold ? 'paid' : 'free',
    price_micros: isSold ? 0 : null,
    status: 'published',
    publication_status: 'published',
    review_status: 'approved',
    decision_reason: '',
    row_version: 1,
    allowed_actions: [],
    chapter_count: work.chapters().length,
    unique_reader_count: readers,
    updated_at: daysAgo(age / 10),
    tags: work.tags.content,
    category_keys: work.genres,
    serialization_status: work.status,
  }
}

const chapterAnswer = ({ id, no, title, read }: ChapterEntry) => ({
  chapter_id: id,
  chapter_no: no,
  title,
  status: 'published',
  review_status: 'approved',
  allowed_actions: [],
  word_count: Math.max(0, lengthOf(read())),
})

/** An author's own works, to be looked at; they are changed in the create center, which is still to come. */
export const authorWorksArea: Area = (app, state) => {
  app.get('/api/v1/author/works', (c) => c.json(worksOf(requiredAccount(c, state).userId).map(workAnswer)))

  app.get('/api/v1/author/works/:workId', (c) => {
    const work = worksOf(requiredAccount(c, state).userId).find(({ id }) => id === c.req.param('workId'))
    if (!work) throw new Refusal(404, 'not_found')
    return c.json({ work: workAnswer(work), chapters: work.chapters().map(chapterAnswer) })
  })
}

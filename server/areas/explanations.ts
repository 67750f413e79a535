import type { Account } from '../accounts'
import type { Area } from '../area'
import { chancesOf } from '../library/ids'
import { chapterOf } from '../library/library'
import { fillings } from '../library/made-chapters'
import type { Paragraph } from '../library/paragraph'
import { Refusal } from '../refusal'
import { accountOf, type Body, bodyOf, requiredAccount, requiredText } from '../request'

export interface Explanation {
  readonly id: string
  readonly userId: string
  /** Or the unit of a book that a reader has brought. */
  readonly chapterId: string
  readonly first: number
  readonly last: number
  readonly startOffset: number
  readonly endOffset: number
  readonly words: string
  readonly locale: string
  readonly startedAt: number
}

const dailyUses = 20
const workMs = 2500

/** The note that the author left on the words, or what can be said of any passage. */
function explain({ id, words, locale }: Explanation, paragraphs: readonly Paragraph[]): string {
  const notes = paragraphs.flatMap(({ marks }) => marks).filter((mark) => mark.words && words.includes(mark.words))
  const written = notes.flatMap(({ fields }) => fields.summary ?? (Array.isArray(fields.notes) ? fields.notes : []))
  if (written.length > 0) return written.join('\n')
  const short = [...words].length > 24 ? `${[...words].slice(0, 24).join('')}…` : words
  const from = locale.startsWith('zh') ? 'explain-zh' : 'explain-en'
  return fillings(from, 0, chancesOf(id), { words: [short] })
}

export const explanationsArea: Area = (app, state) => {
  const path = '/api/v1/reader/explanations'
  const ownPath = '/api/v1/reader/library/explanations'
  const paragraphsOf = ({ chapterId, first, last }: Explanation) =>
    chapterOf(chapterId)
      ?.entry.read()
      ?.paragraphs.slice(first, last + 1) ?? []

  function answer(account: Account, explanation: Explanation) {
    const isReady = Date.now() >= explanation.startedAt + workMs
    const today = new Date().toDateString()
    const used = [...state.explanations.values()].filter(
      ({ userId, startedAt }) => userId === account.userId && new Date(startedAt).toDateString() === today,
    )
    return {
      request_id: explanation.id,
      status: isReady ? 'ready' : 'running',
      explanation: isReady ? explain(explanation, paragraphsOf(explanation)) : null,
      explain_locale: account.defaultLocale,
      poll_after_ms: 800,
      error_code: null,
      quota: { daily_free_uses: dailyUses, used_today: used.length },
      can_delete: explanation.userId === account.userId,
    }
  }

  function requiredExplanation(id: string): readonly [string, Explanation] {
    const found = [...state.explanations].find(([, explanation]) => explanation.id === id)
    if (!found) throw new Refusal(404, 'explain_request_not_found')
    return found
  }

  function ask(account: Account, body: Body, chapterId: string) {
    const key = `${account.userId} ${requiredText(body, 'client_request_id')}`
    const explanation = state.explanations.get(key) ?? asked(account, body, chapterId)
    state.explanations.set(key, explanation)
    return answer(account, explanation)
  }

  app.post(path, async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const place = chapterOf(requiredText(body, 'chapter_id'))
    if (!place) throw new Refusal(404, 'not_found')
    return c.json(ask(account, body, place.entry.id), 201)
  })

  for (const root of [path, ownPath]) {
    app.get(`${root}/:id`, (c) => c.json(answer(requiredAccount(c, state), requiredExplanation(c.req.param('id'))[1])))

    app.delete(`${root}/:id`, (c) => {
      const { userId } = requiredAccount(c, state)
      const [key, explanation] = requiredExplanation(c.req.param('id'))
      if (explanation.userId !== userId) throw new Refusal(403, 'explain_delete_forbidden')
      state.explanations.delete(key)
      return c.body(null, 204)
    })

    app.put(`${root}/:id/feedback`, async (c) => {
      requiredAccount(c, state)
      requiredExplanation(c.req.param('id'))
      const { verdict } = await bodyOf(c)
      if (verdict !== 'helpful' && verdict !== 'problem') throw new Refusal(400, 'explain_feedback_invalid')
      return c.json({ status: 'recorded' })
    })
  }

  const unitPath = '/api/v1/reader/library/books/:bookId/units/:unitId/explanations'

  app.post(unitPath, async (c) => {
    const account = requiredAccount(c, state)
    const unit = state.ownBooks.requiredUnit(account, c.req.param('bookId'), c.req.param('unitId'))
    return c.json(ask(account, await bodyOf(c), unit.id), 201)
  })

  app.get(unitPath, (c) => {
    const account = requiredAccount(c, state)
    const unit = state.ownBooks.requiredUnit(account, c.req.param('bookId'), c.req.param('unitId'))
    return c.json({ items: readyFor(account, unit.id) })
  })

  app.get('/api/v1/reader/chapters/:chapterId/explanations', (c) => {
    const chapterId = chapterOf(c.req.param('chapterId'))?.entry.id ?? ''
    return c.json({ items: readyFor(accountOf(c, state), chapterId) })
  })

  function readyFor(account: Account | null, chapterId: string) {
    const ready = [...state.explanations.values()].filter(
      (it) => it.chapterId === chapterId && it.userId === account?.userId && Date.now() >= it.startedAt + workMs,
    )
    return ready.map((it) => ({
      request_id: it.id,
      paragraph_start: it.first,
      paragraph_end: it.last,
      start_offset: it.startOffset,
      end_offset: it.endOffset,
      selected_text: it.words,
      explanation: explain(it, paragraphsOf(it)),
      explain_locale: it.locale,
      created_at: new Date(it.startedAt).toISOString(),
      mine: true,
      can_delete: true,
    }))
  }
}

function asked({ userId, defaultLocale: locale }: Account, body: Body, chapterId: string): Explanation {
  const touched = (Array.isArray(body.paragraphs) ? (body.paragraphs as readonly Body[]) : []).map((it) =>
    Number(it.paragraph_index),
  )
  const [startOffset, endOffset] = [Number(body.start_offset), Number(body.end_offset)]
  if (touched.length === 0 || touched.length > 3 || ![...touched, startOffset, endOffset].every(Number.isInteger)) {
    throw new Refusal(400, 'explain_selection_invalid')
  }
  return {
    id: crypto.randomUUID(),
    userId,
    chapterId,
    first: touched[0]!,
    last: touched.at(-1)!,
    startOffset,
    endOffset,
    words: requiredText(body, 'selected_text'),
    locale,
    startedAt: Date.now(),
  }
}

import { accessTo, openedBy } from '../access'
import type { Area } from '../area'
import { chapterIn, contentLocale } from '../editions'
import { candidateIdOf } from '../library/ids'
import { chapterOf } from '../library/library'
import { limitOf } from '../paging'
import { Refusal } from '../refusal'
import { accountOf, bodyOf, requiredAccount, requiredText } from '../request'
import { requiredWork } from './works'

/** Every place of the words in a text, whatever the case of their letters, with what stands around it. */
export function placesOf(words: string, text: string) {
  const lower = text.toLowerCase()
  const places = []
  for (let at = lower.indexOf(words); at >= 0; at = lower.indexOf(words, at + words.length)) {
    const around = text.slice(Math.max(0, at - 20), at)
    // It begins with a whole word, in languages that part them.
    const start = at - (at > 20 ? around.replace(/^\S*\s+(?=\S)/, '') : around).length
    places.push({
      char_offset: at,
      match_length: words.length,
      snippet: text.slice(start, at + words.length + 40),
      snippet_match_start: at - start,
      snippet_match_length: words.length,
    })
  }
  return places
}

/** What a reader asks of the text of a work: to find words in it, its names and terms, its translations, its rights. */
export const workTextArea: Area = (app, state) => {
  app.get('/api/v1/reader/works/:workId/search', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const words = (c.req.query('q') ?? '').trim().toLowerCase()
    const opened = openedBy(state, accountOf(c, state))
    const limit = limitOf(c, 100)
    const readable = work.chapters().filter((entry) => accessTo(work, entry, opened) !== 'entitlement_required')
    const found = (words ? readable : []).flatMap((entry) => {
      const { text } = chapterIn(work, entry, contentLocale(c, state), c.req.query('mode'))
      return (text?.paragraphs ?? []).flatMap(({ body }, paragraph_index) =>
        placesOf(words, body).map((place) => ({
          chapter_id: entry.id,
          chapter_no: entry.no,
          chapter_title: text?.title ?? entry.title,
          paragraph_index,
          ...place,
        })),
      )
    })
    return c.json({ truncated: found.length > limit, items: found.slice(0, limit) })
  })

  app.get('/api/v1/reader/works/:workId/terms', (c) => {
    const work = requiredWork(c.req.param('workId'))
    const written = work.made ? [] : work.chapters().flatMap((entry) => entry.read()?.paragraphs ?? [])
    const terms = written.flatMap(({ marks }) => marks.filter(({ list }) => list === 'term_marks'))
    return c.json({
      work_id: work.id,
      terms: terms.map(({ words, fields }) => ({
        node_id: fields.node_id,
        label: words ?? '',
        surfaces: [words ?? ''],
        target_text: fields.target_text ?? '',
        notes: fields.notes,
      })),
    })
  })

  app.post('/api/v1/reader/works/:workId/term-feedback', async (c) => {
    requiredAccount(c, state)
    requiredWork(c.req.param('workId'))
    const body = await bodyOf(c)
    requiredText(body, 'node_id')
    requiredText(body, 'reason')
    return c.json({ ticket_id: crypto.randomUUID(), status: 'open' }, 201)
  })

  app.get('/api/v1/reader/chapters/:chapterId/translation-candidates', (c) => {
    const place = chapterOf(c.req.param('chapterId'))
    if (!place) throw new Refusal(404, 'not_found')
    const locale = c.req.query('locale') ?? ''
    const isTranslated = place.work.translatedInto().includes(locale)
    const candidate_id = candidateIdOf(place.entry.id, locale)
    return c.json({ candidates: isTranslated ? [{ candidate_id, candidate_no: 1 }] : [] })
  })

  app.put('/api/v1/reader/chapters/:chapterId/translation-choice', async (c) => {
    requiredAccount(c, state)
    if (!chapterOf(c.req.param('chapterId'))) throw new Refusal(404, 'not_found')
    return c.json({ candidate_id: requiredText(await bodyOf(c), 'candidate_id') })
  })

  app.post('/api/v1/reader/works/:workId/claim-requests', async (c) => {
    const account = requiredAccount(c, state)
    const { id, attribution } = requiredWork(c.req.param('workId'))
    if (!attribution) throw new Refusal(404, 'work_attribution_not_found')
    if (attribution === 'claimed') throw new Refusal(409, 'work_already_claimed')
    const { declaration_accepted, proof_refs } = await bodyOf(c)
    const proofs = state.proofs.of(account).filter(({ isUploaded }) => isUploaded)
    const areProofs = Array.isArray(proof_refs) && proof_refs.every((ref) => proofs.some((proof) => proof.id === ref))
    if (declaration_accepted !== true || !areProofs) throw new Refusal(400, 'field_required')
    state.claims.set(account, [id, ...state.claims.of(account)])
    return c.json({ status: 'pending' }, 201)
  })

  app.post('/api/v1/reader/works/:workId/takedown-requests', async (c) => {
    requiredAccount(c, state)
    requiredWork(c.req.param('workId'))
    const body = await bodyOf(c)
    for (const field of ['identity', 'contact_email', 'requested_action']) requiredText(body, field)
    return c.json({ status: 'pending' }, 201)
  })
}

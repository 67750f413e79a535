import type { Context } from 'hono'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { chapterIn, contentLocale } from '../editions'
import { chapterOf } from '../library/library'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { worded } from '../words'

/** A run of paragraphs that a reader had translated once more. */
export interface Variant {
  readonly id: string
  readonly userId: string
  readonly chapterId: string
  readonly first: number
  readonly last: number
  readonly styleKey: string
  readonly instruction: string
  readonly round: number
  readonly base: readonly string[]
  readonly startedAt: number
  readonly isChosen: boolean
}

const styles = {
  plain: ['更口语', 'Plainer'],
  literary: ['更文雅', 'More literary'],
  faithful: ['更忠实', 'Closer to the text'],
  brief: ['更简洁', 'Briefer'],
} as const

const limits = { max_paragraphs: 5, max_instruction_chars: 200, daily_rounds: 30 }
const workMs = 4000

export const retranslationsArea: Area = (app, state) => {
  const own = ({ userId }: Account) => [...state.variants.values()].filter((it) => it.userId === userId)

  function answer(c: Context, variant: Variant) {
    const isReady = Date.now() >= variant.startedAt + workMs
    const style = styles[variant.styleKey as keyof typeof styles] ?? ['再译一遍', 'Once more']
    const wish = variant.instruction || worded(c, style)
    return {
      variant_id: variant.id,
      thread_id: `${variant.chapterId}-${variant.first}`,
      round_no: variant.round,
      paragraph_start: variant.first,
      paragraph_end: variant.last,
      style_key: variant.styleKey || null,
      status: isReady ? 'ready' : 'running',
      // Nobody translates here: the text says what was asked of it.
      paragraphs: isReady ? variant.base.map((text) => `〔${wish}〕${text}`) : [],
      base_paragraphs: variant.base,
      poll_after_ms: 1000,
    }
  }

  function requiredVariant(account: Account, id: string): Variant {
    const variant = own(account).find((it) => it.id === id)
    if (!variant) throw new Refusal(404, 'retranslation_variant_not_found')
    return variant
  }

  const chosenIn = (c: Context, account: Account, chapterId: string) => ({
    chapter_id: chapterId,
    source_version: 1,
    selections: own(account)
      .filter((it) => it.chapterId === chapterId && it.isChosen)
      .map((it) => answer(c, it)),
  })

  function asked(c: Context, account: Account, chapterId: string, body: Body): Variant {
    const place = chapterOf(chapterId)
    if (!place) throw new Refusal(404, 'not_found')
    const [first, last] = [Number(body.paragraph_start), Number(body.paragraph_end)]
    const paragraphs = chapterIn(place.work, place.entry, contentLocale(c, state)).text?.paragraphs ?? []
    if (!paragraphs[first] || !paragraphs[last] || last < first) throw new Refusal(400, 'retranslation_range_invalid')
    if (last - first >= limits.max_paragraphs) throw new Refusal(400, 'retranslation_range_too_large')
    const styleKey = textIn(body, 'style_key')
    if (styleKey && !(styleKey in styles)) throw new Refusal(400, 'retranslation_style_invalid')
    const former = own(account).filter((it) => it.chapterId === place.entry.id && it.first === first)
    return {
      id: crypto.randomUUID(),
      userId: account.userId,
      chapterId: place.entry.id,
      first,
      last,
      styleKey,
      instruction: textIn(body, 'instruction'),
      round: former.length + 1,
      base: paragraphs.slice(first, last + 1).map((it) => it.body),
      startedAt: Date.now(),
      isChosen: false,
    }
  }

  app.get('/api/v1/reader/retranslation/styles', (c) => {
    const used = own(requiredAccount(c, state)).length
    const offered = Object.entries(styles).map(([key, names]) => ({ key, name: worded(c, names) }))
    return c.json({ styles: offered, limits: { ...limits, rounds_used_today: used } })
  })

  app.post('/api/v1/reader/chapters/:chapterId/retranslations', async (c) => {
    const account = requiredAccount(c, state)
    const key = c.req.header('idempotency-key')
    if (!key) throw new Refusal(400, 'field_required', { field: 'idempotency-key' })
    const variant = state.variants.get(key) ?? asked(c, account, c.req.param('chapterId'), await bodyOf(c))
    state.variants.set(key, variant)
    return c.json(answer(c, variant), 201)
  })

  app.get('/api/v1/reader/retranslations/:id', (c) =>
    c.json(answer(c, requiredVariant(requiredAccount(c, state), c.req.param('id')))),
  )

  app.get('/api/v1/reader/retranslations/:id/thread', (c) => {
    const account = requiredAccount(c, state)
    const { chapterId, first } = requiredVariant(account, c.req.param('id'))
    const thread = own(account).filter((it) => it.chapterId === chapterId && it.first === first)
    return c.json({ variants: thread.map((it) => answer(c, it)) })
  })

  app.get('/api/v1/reader/chapters/:chapterId/translation-variants', (c) => {
    const account = requiredAccount(c, state)
    return c.json(chosenIn(c, account, chapterOf(c.req.param('chapterId'))?.entry.id ?? ''))
  })

  /** One choice a place: the former one goes. */
  const choose = (account: Account, variant: Variant, isChosen: boolean) => {
    for (const [key, it] of state.variants) {
      const isRival = it.userId === account.userId && it.chapterId === variant.chapterId && it.first === variant.first
      if (isRival) state.variants.set(key, { ...it, isChosen: isChosen && it.id === variant.id })
    }
  }

  const selections = '/api/v1/reader/chapters/:chapterId/translation-variant-selections'

  app.put(selections, async (c) => {
    const account = requiredAccount(c, state)
    const variant = requiredVariant(account, requiredText(await bodyOf(c), 'variant_id'))
    if (Date.now() < variant.startedAt + workMs) throw new Refusal(409, 'retranslation_variant_not_ready')
    choose(account, variant, true)
    return c.json(chosenIn(c, account, variant.chapterId))
  })

  app.delete(`${selections}/:id`, (c) => {
    const account = requiredAccount(c, state)
    const variant = requiredVariant(account, c.req.param('id'))
    choose(account, variant, false)
    return c.json(chosenIn(c, account, variant.chapterId))
  })
}

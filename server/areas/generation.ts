import type { Area } from '../area'
import { isSameLanguage } from '../editions'
import { newBooklist } from '../library/booklists'
import { chancesOf } from '../library/ids'
import { isKnown, receptionOf } from '../library/reception'
import { taxonomy } from '../library/taxonomy'
import type { Work } from '../library/work'
import { shownWorks } from '../recommendations'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'

/** A list that is being put together from what a reader asked for. */
export interface GenerationRun {
  readonly id: string
  readonly userId: string
  readonly prompt: string
  readonly wishes: Body
  readonly startedAt: number
  readonly savedAs: string | null
}

/** Words in the prompt that ask for another outcome than a list made by the model. */
const outcomes = {
  '#degraded': 'ready_degraded',
  '#retry': 'failed_retryable',
  '#failed': 'failed_terminal',
  '#expired': 'expired',
} as const

const queueMs = 1500
const workMs = 6000

const textsIn = (wishes: Body, field: string): readonly string[] =>
  Array.isArray(wishes[field]) ? wishes[field].map(String) : []

/** The names of all that the work is sorted under. */
function sortOf({ genres, tags }: Work): string {
  const { categories, content, form } = taxonomy()
  const names = [...genres.map((it) => categories[it]), ...tags.content.map((it) => content[it]), form[tags.form]]
  return names.flat().join(' ')
}

/** Works that answer to the wishes; the words of the prompt count most. */
function chosenWorks({ prompt, wishes, id }: GenerationRun): readonly string[] {
  const [genres, locales] = [textsIn(wishes, 'category_keys'), textsIn(wishes, 'source_locales')]
  // Of English words the beginning, so that "mysteries" finds "mystery"; of Chinese ones each two characters.
  const words = [...prompt.toLowerCase().matchAll(/\b([a-z]{4,5})|(?=([\u4e00-\u9fff]{2}))/g)].map(
    ([, start, pair]) => start ?? pair ?? '',
  )
  const fitting = shownWorks()
    .filter((work) => isKnown(work) && (genres.length === 0 || work.genres.some((it) => genres.includes(it))))
    .filter(({ language }) => locales.length === 0 || locales.some((locale) => isSameLanguage(locale, language)))
  const nearness = (text: string) => words.filter((word) => text.toLowerCase().includes(word)).length
  const weights = new Map(
    fitting.map((work) => {
      const luck = chancesOf(`${id}${work.name}`)()
      return [
        work.id,
        2 * nearness(sortOf(work)) + nearness(`${work.title} ${work.summary}`) + luck + receptionOf(work).readers / 1e6,
      ] as const
    }),
  )
  return [...weights.keys()].sort((a, b) => weights.get(b)! - weights.get(a)!).slice(0, 8)
}

export const generationArea: Area = (app, state) => {
  const path = '/api/v1/reader/collection-generation-runs'

  function answer(run: GenerationRun) {
    const age = Date.now() - run.startedAt
    const word = Object.keys(outcomes).find((it) => run.prompt.includes(it)) as keyof typeof outcomes | undefined
    const done = word ? outcomes[word] : 'ready'
    const status = age < queueMs ? 'queued' : age < workMs ? 'running' : done
    const isReady = status === 'ready' || status === 'ready_degraded'
    return {
      run_id: run.id,
      parent_run_id: null,
      status,
      error_code: status.startsWith('failed') ? 'generation_failed' : null,
      generation_source: isReady ? (status === 'ready' ? 'llm' : 'rules') : null,
      title: isReady ? [...run.prompt.replace(/#\w+/g, '').trim()].slice(0, 20).join('') : null,
      description: isReady ? run.prompt : null,
      items: isReady ? chosenWorks(run).map((work_id) => ({ work_id })) : [],
      poll_after_ms: 1000,
      expires_at: new Date(run.startedAt + 24 * 3600_000).toISOString(),
    }
  }

  /** The same request sent again gives the same run. */
  function begin(userId: string, body: Body, prompt: string, wishes: Body): GenerationRun {
    const key = `${userId} ${requiredText(body, 'client_request_id')}`
    const made = { id: crypto.randomUUID(), userId, prompt, wishes, startedAt: Date.now(), savedAs: null }
    const run = state.generationRuns.get(key) ?? made
    if (run.prompt !== prompt) throw new Refusal(409, 'idempotency_key_reused')
    state.generationRuns.set(key, run)
    return run
  }

  function requiredRun(userId: string, id: string): readonly [string, GenerationRun] {
    const found = [...state.generationRuns].find(([, run]) => run.id === id && run.userId === userId)
    if (!found) throw new Refusal(404, 'not_found')
    return found
  }

  app.post(path, async (c) => {
    const { userId } = requiredAccount(c, state)
    const body = await bodyOf(c)
    return c.json(answer(begin(userId, body, requiredText(body, 'prompt'), body)), 201)
  })

  app.get(`${path}/:id`, (c) => c.json(answer(requiredRun(requiredAccount(c, state).userId, c.req.param('id'))[1])))

  app.post(`${path}/:id/regenerate`, async (c) => {
    const { userId } = requiredAccount(c, state)
    const [, { prompt, wishes }] = requiredRun(userId, c.req.param('id'))
    return c.json(answer(begin(userId, await bodyOf(c), prompt, wishes)), 201)
  })

  app.post(`${path}/:id/save`, async (c) => {
    const { userId } = requiredAccount(c, state)
    textIn(await bodyOf(c), 'client_request_id')
    const [key, run] = requiredRun(userId, c.req.param('id'))
    if (run.savedAs) return c.json({ collection_id: run.savedAs })
    const { title, description, items } = answer(run)
    if (items.length === 0) throw new Refusal(409, 'generation_run_not_ready')
    const list = newBooklist(userId, {
      title: title ?? '',
      description: description ?? '',
      books: items.map(({ work_id: workId }) => ({ workId, reason: null })),
      isByAi: true,
    })
    state.setBooklists([list, ...state.booklists()])
    state.generationRuns.set(key, { ...run, savedAs: list.id })
    return c.json({ collection_id: list.id })
  })
}

import { date, type Field, type ModelOf, model, objects, text, textOrNull, word } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ReaderWorkCardResponse } from '../works/reader-work'

/** What narrows a wish for books. Whatever is empty is not sent. */
export interface CollectionGenerationPreferences {
  readonly seedWorkIds: readonly string[]
  readonly sourceLocales: readonly string[]
  readonly categoryKeys: readonly string[]
  readonly additionalDescription: string
}

const [shortestPoll, longestPoll] = [250, 30_000]

/** How long to wait before asking again; null where the server doesn't say. */
const pollAfterMs: Field<number | null> = ({ poll_after_ms: wait }) =>
  typeof wait === 'number' && Number.isInteger(wait) ? Math.min(longestPoll, Math.max(shortestPoll, wait)) : null

/** A booklist that the server is putting together, or has. */
export const CollectionGenerationRun = model(
  {
    runId: text('run_id'),
    /** Null for one that this app doesn't know. */
    status: word(
      'status',
      ['queued', 'running', 'ready', 'ready_degraded', 'failed_retryable', 'failed_terminal', 'expired'],
      null,
    ),
    errorCode: textOrNull('error_code'),
    /** "llm", or "rules" where the books were only matched. */
    source: text('generation_source'),
    title: text('title'),
    description: text('description'),
    workIds: (map) => objects('items', text('work_id'))(map).filter((id) => id !== ''),
    pollAfterMs,
    expiresAt: date('expires_at'),
  },
  {
    isPending: ({ status }) => status === 'queued' || status === 'running',
    isReady: ({ status, source }) =>
      (status === 'ready' && source === 'llm') || (status === 'ready_degraded' && source === 'rules'),
  },
)
export interface CollectionGenerationRun extends ModelOf<typeof CollectionGenerationRun> {}

const path = '/api/v1/reader/collection-generation-runs'

const collectionId: Field<string> = (map) => {
  if (typeof map.collection_id !== 'string') throw invalidResponse()
  return map.collection_id
}

/**
 * Lets the server's AI put booklists together. `requestId` names what the reader did: sent again with the same one, a
 * request has no second effect.
 */
export class CollectionGenerationApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'generation_run_expired',
    'generation_candidate_stale',
    'generation_run_not_ready',
    'generation_run_already_saved',
    'idempotency_key_reused',
  ])

  create = (prompt: string, preferences: CollectionGenerationPreferences, requestId: string) => {
    const { seedWorkIds, sourceLocales, categoryKeys, additionalDescription } = preferences
    const orNothing = (list: readonly string[]) => (list.length > 0 ? list : undefined)
    return this.write('POST', path, CollectionGenerationRun, {
      data: {
        client_request_id: requestId,
        generation_mode: 'prompt',
        prompt,
        seed_work_ids: orNothing(seedWorkIds),
        source_locales: orNothing(sourceLocales),
        category_keys: orNothing(categoryKeys),
        additional_description: additionalDescription || undefined,
      },
    })
  }

  run = (runId: string) => this.read(`${path}/${apiPath`${runId}`}`, CollectionGenerationRun)

  /** Other books for the same wish. */
  regenerate = (runId: string, requestId: string) =>
    this.write('POST', `${path}/${apiPath`${runId}`}/regenerate`, CollectionGenerationRun, {
      data: { client_request_id: requestId },
    })

  /** Keeps the booklist as one of the reader's own. Returns its id. */
  save = (runId: string, requestId: string) =>
    this.write('POST', `${path}/${apiPath`${runId}`}/save`, collectionId, { data: { client_request_id: requestId } })

  /** The books that a run proposes, all of them or none. */
  booksOf = ({ workIds }: CollectionGenerationRun, isCurrent: () => boolean) =>
    Promise.all(
      workIds.map(async (workId) => {
        const work = await this.read(apiPath`/api/v1/reader/works/${workId}`, ReaderWorkCardResponse).ask(isCurrent)
        if (work.workId !== workId) throw invalidResponse()
        return work
      }),
    )
}

export const collectionGenerationApi = service(
  'CollectionGenerationApi',
  () => new CollectionGenerationApi(find(httpUtil)),
)
